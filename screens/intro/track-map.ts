// The map of the track intro: the road, its boost pads, the start.
import type { TrackDef } from '../../content/tracks.ts';
import type { Track } from '../../sim/track.ts';
import { fit, onMap } from '../city/silhouette.ts';

/** Pixels around the map, and the size that it has while the page knows none. */
const MARGIN = 14;
const UNKNOWN = { w: 360, h: 160 };

export function drawMap(canvas: HTMLCanvasElement, def: TrackDef, track: Track, neon: string, neon2: string): void {
  // More than two canvas pixels to a CSS pixel are not drawn; lengths below are multiplied by this
  // to keep their look.
  const density = Math.min(devicePixelRatio || 1, 2);
  const w = Math.round((canvas.clientWidth || UNKNOWN.w) * density);
  const h = Math.round((canvas.clientHeight || UNKNOWN.h) * density);
  canvas.width = w;
  canvas.height = h;
  // Every second point is enough for a small map. Indices into `places` are therefore not indices
  // into `track.pts`.
  const places = fit(track.pts.filter((_, i) => i % 2 === 0).map(onMap), w, h, MARGIN * density);
  const g = canvas.getContext('2d');
  if (!g || places.length === 0) return;

  const road = new Path2D();
  for (const place of places) road.lineTo(...place);
  road.closePath();
  g.lineJoin = 'round';
  g.lineCap = 'round';
  const stroke = (width: number, color: string, glow: number): void => {
    g.lineWidth = width * density;
    g.strokeStyle = color;
    g.shadowColor = color;
    g.shadowBlur = glow * density;
    g.stroke(road);
  };
  // Widest first: a dark bed, the glowing neon, then a thin white core. Another order would bury
  // the narrower lines.
  stroke(9, 'rgba(0,0,0,0.65)', 0);
  stroke(4.2, neon, 12);
  stroke(1.6, 'rgba(255,255,255,0.85)', 0);

  const dot = (index: number, radius: number, color: string): void => {
    g.fillStyle = color;
    g.beginPath();
    g.arc(...places[index]!, radius * density, 0, 2 * Math.PI);
    g.fill();
  };
  g.shadowColor = neon2;
  g.shadowBlur = 8 * density;
  // `s` is a share of the lap: with 101 places, 0.5 lands on index 50. The cap keeps the index
  // inside the list.
  for (const { s } of def.boostPads) dot(Math.min(places.length - 1, Math.round(s * (places.length - 1))), 3.2, neon2);
  g.shadowBlur = 0;
  dot(0, 5.5, '#FFFFFF');
  g.lineWidth = 2 * density;
  g.strokeStyle = '#000000';
  // Outlines the start alone, as its circle is still the current path; the dot at index 0 must
  // stay the last one drawn.
  g.stroke();
}
