// Round gauges: a lit face over the one in the car's picture, and its needle.

import type { GaugeStyle } from '../../../../content/cars/car.ts';
import { clamp } from '../../../../maths/numbers.ts';
import { surface, type Picture } from '../../../baked.ts';
import { stops } from '../../../colors.ts';
import { disc, poly } from '../../../shapes.ts';
import { withState, type Context } from '../../../view.ts';
import { DIGITS, guardado } from './lettering.ts';
import { angleOf, ESCALA, type GaugeKind } from './scales.ts';

/** Types on whose faces only every second number has room, and those with their name under the hub. */
const SPARSE: readonly GaugeKind[] = ['vel', 'turbo'];
const LARGE: readonly GaugeKind[] = ['tach', 'vel'];

/**
 * Paints all of a gauge but its needle, which ponteiro adds afterwards with the same radius and
 * type. The stored picture is named by key and type, not by S, so a key has to stand for one
 * style.
 */
export function faceMostrador(key: string, tipo: GaugeKind, raio: number, S: GaugeStyle): Picture {
  // Half the side is 1.15 radii, which leaves a small margin round the widest ring at 1.12. A
  // radius of 100 gives a side of 230.
  const side = Math.max(16, Math.round(2.3 * raio));
  return guardado(`${key} ${tipo}`, side, side, (g) => {
    g.translate(side / 2, side / 2);
    // The ring is a filled disc, so it must come before the face, which covers all but its rim.
    if (!S.semAro) paintRing(g, raio, S.aro);
    paintFace(g, raio, S);
    withState(g, () => {
      if (!S.claro) {
        g.shadowColor = `rgba(${S.luz},.6)`;
        g.shadowBlur = Math.max(1.5, 0.05 * raio);
      }
      paintScale(g, tipo, raio, S);
    });
    paintGlass(g, raio, S);
  });
}

function paintRing(g: Context, r: number, aro: string): void {
  const down = g.createLinearGradient(0, -1.12 * r, 0, 1.12 * r);
  if (aro !== 'carbono') {
    disc(g, 0, 0, 1.1 * r, stops(down, [0, '#f2f2f2'], [0.18, aro], [0.55, '#2a2a2a'], [0.85, aro], [1, '#111']));
    return;
  }
  const weave = tramaCarbono();
  if (!weave) return;
  g.fillStyle = weave;
  // The weave is filled first, then a see-through shade over the same circle, light at the top and
  // dark at the bottom.
  for (const fill of [weave, stops(down, [0, 'rgba(255,255,255,.22)'], [0.5, 'rgba(255,255,255,0)'], [1, 'rgba(0,0,0,.4)'])]) {
    g.fillStyle = fill;
    g.beginPath();
    g.arc(0, 0, 1.12 * r, 0, 2 * Math.PI);
    g.fill();
  }
}

function paintFace(g: Context, r: number, { face, claro, fundoAceso, luz }: GaugeStyle): void {
  // The bright spot starts above the middle, so the face looks lit from the top.
  disc(g, 0, 0, r, stops(g.createRadialGradient(0, -0.3 * r, 0.1 * r, 0, 0, r), [0, claro ? '#fffaf0' : '#1a1c22'], [1, face]));
  if (fundoAceso) disc(g, 0, 0, r, fundoAceso);
  const [near, far] = claro ? [0.16, 0.1] : [0.13, 0.07];
  disc(g, 0, 0, r, stops(g.createRadialGradient(0, 0, 0.2 * r, 0, 0, 0.95 * r), [0, `rgba(${luz},${near})`], [0.7, `rgba(${luz},${far})`], [1, `rgba(${luz},0)`]));
}

function paintScale(g: Context, tipo: GaugeKind, r: number, { claro, num }: GaugeStyle): void {
  const [from, to, step, red, name, decimals] = ESCALA[tipo];
  // Turns a value into an angle by its share of the scale. On the turbo scale 0.5 is halfway from
  // -1 to 2 and points straight up.
  const at = (v: number): number => angleOf((v - from) / (to - from));
  const band = (a: number, b: number, color: string): void => {
    g.strokeStyle = color;
    g.lineWidth = 0.09 * r;
    g.beginPath();
    g.arc(0, 0, 0.84 * r, at(a), at(b));
    g.stroke();
  };
  // A red value outside the scale means no band here, as with 999 for speed or -1 for fuel. Fuel
  // gets its own band at the low end instead.
  if (red > from && red < to) band(red, to, 'rgba(255,40,30,.95)');
  if (tipo === 'comb') band(0, 0.15, 'rgba(255,60,40,.9)');

  const ink = claro ? num : '#fff';
  // Each step is split into five, with a large mark at every fifth. The tach has 9 steps, so 46
  // marks, 10 of them large. Rounding keeps a division that isn't exact from losing the last one.
  const steps = Math.round((to - from) / step);
  g.strokeStyle = ink;
  for (let i = 0; i <= 5 * steps; i++) {
    const large = i % 5 === 0;
    const a = at(from + (i * step) / 5);
    const [x, y] = [Math.cos(a) * r, Math.sin(a) * r];
    const inner = large ? 0.76 : 0.84;
    g.lineWidth = large ? Math.max(1.6, 0.06 * r) : Math.max(0.8, 0.026 * r);
    g.beginPath();
    g.moveTo(inner * x, inner * y);
    g.lineTo(0.92 * x, 0.92 * y);
    g.stroke();
  }
  // Smaller faces keep their marks but get no figures and no name.
  if (r < 16) return;

  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.lineJoin = 'round';
  g.font = `700 ${Math.max(6, Math.round(r * (tipo === 'vel' ? 0.16 : 0.2)))}px ${DIGITS}`;
  // Speed has 13 steps, so its figures run 0, 40 and so on to 240, and the end at 260 has only a
  // mark. Turbo shows -1, 0, 1 and 2.
  for (let i = 0; i <= steps; i += SPARSE.includes(tipo) ? 2 : 1) {
    const v = from + i * step;
    // The three fuel words rely on that scale having exactly two steps. Elsewhere a trailing ".0"
    // is dropped, so -1.0 reads -1.
    const text = tipo === 'comb' ? ['E', '1/2', 'F'][i]! : v.toFixed(decimals).replace(/\.0$/, '');
    const [x, y] = [0.58 * r * Math.cos(at(v)), 0.58 * r * Math.sin(at(v))];
    // The rim is stroked without the glow, which belongs to the figure filled on top of it.
    withState(g, () => {
      g.shadowColor = 'transparent';
      g.lineWidth = Math.max(0.8, 0.018 * r);
      g.strokeStyle = claro ? 'rgba(255,250,235,.9)' : 'rgba(0,0,0,.9)';
      g.strokeText(text, x, y);
    });
    g.fillStyle = ink;
    g.fillText(text, x, y);
  }
  g.font = `700 ${Math.max(5, Math.round(0.11 * r))}px ${DIGITS}`;
  const [down, wide] = LARGE.includes(tipo) ? [0.42, 0.95] : [0.74, 0.78];
  g.fillText(name, 0, down * r, wide * r);
}

function paintGlass(g: Context, r: number, { semAro, claro }: GaugeStyle): void {
  if (semAro) {
    disc(g, 0, 0, r, stops(g.createRadialGradient(0, 0, 0.8 * r, 0, 0, r), [0, 'rgba(0,0,0,0)'], [1, claro ? 'rgba(60,40,10,.35)' : 'rgba(0,0,0,.6)']));
  }
  // The sheen fades out 45% of the way along its line, before the middle, so it only touches the
  // upper left.
  disc(g, 0, 0, r, stops(g.createLinearGradient(-r, -r, 0.4 * r, 0.6 * r), [0, 'rgba(255,255,255,.16)'], [0.45, 'rgba(255,255,255,0)']));
}

/** Half the width of a needle at its tail and its tip, against the radius. */
const NEEDLE = { tail: -0.16, tip: 0.86, thick: 0.035, thin: 0.012 };

export function ponteiro(g: Context, x: number, y: number, r: number, tipo: GaugeKind, v: number, { agulha }: GaugeStyle): void {
  const [from, to] = ESCALA[tipo];
  const { tail, tip, thick, thin } = NEEDLE;
  // The needle lies along the x axis, where angle 0 points, so the rotation below can use angleOf
  // as it is. Its tail reaches behind the hub.
  const quad = (down: number): void =>
    poly(g, [
      { x: tail * r, y: (down - thick) * r },
      { x: tip * r, y: (down - thin) * r },
      { x: tip * r, y: (down + thin) * r },
      { x: tail * r, y: (down + thick) * r },
    ]);
  withState(g, () => {
    g.translate(x, y);
    // The needle may pass the ends of the scale a little, about 5 degrees below and 8 above. A
    // speed of 300 on the scale to 260 would be a share of 1.15 and stops at 1.03.
    g.rotate(angleOf(clamp((v - from) / (to - from), -0.02, 1.03)));
    g.fillStyle = 'rgba(0,0,0,.45)';
    quad(0.03);
    g.fillStyle = agulha;
    quad(0);
  });
  // The hub comes after the needle to cover the place where it crosses the middle.
  disc(g, x, y, 0.11 * r, '#1b1b1e');
  disc(g, x - 0.025 * r, y - 0.03 * r, 0.045 * r, 'rgba(255,255,255,.25)');
}

/** Undefined before it is asked for, false where it can't be made. */
let weave: CanvasPattern | false | undefined;

export function tramaCarbono(): CanvasPattern | false {
  // Only undefined leads to an attempt. A false result is kept, so a failure isn't tried again,
  // and all rings share one pattern.
  return (weave ??= makeWeave());
}

function makeWeave(): CanvasPattern | false {
  const tile = surface(16, 16);
  const g = tile.getContext('2d');
  if (!g) return false;
  g.fillStyle = '#0b0c0e';
  g.fillRect(0, 0, 16, 16);
  for (let i = 0; i < 4; i++) {
    for (let j = 0; j < 4; j++) {
      const [x, y] = [4 * i, 4 * j];
      // Threads change direction every two cells, and each row is shifted by one. The order
      // repeats after four cells, so the tile joins its neighbours without a seam.
      const across = Math.floor((i + j) / 2) % 2 === 0;
      const thread = across ? g.createLinearGradient(x, y, x + 4, y) : g.createLinearGradient(x, y, x, y + 4);
      g.fillStyle = stops(thread, [0, '#15171b'], [0.5, '#2a2d33'], [1, '#101114']);
      g.fillRect(x + 0.3, y + 0.3, 3.4, 3.4);
    }
  }
  return g.createPattern(tile, 'repeat') ?? false;
}
