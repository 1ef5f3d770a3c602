// How birds look on the ground and in the air.

import { disc } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import { SOMBRA } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { SceneBird } from './birds.ts';

/** Birds are drawn larger than life, so that they can be seen at all. */
const LARGER = 1.6;

export function desenhaAveChao({ R }: Cenario, g: Context, bird: SceneBird): void {
  const { x, y } = R.toScreen(bird.x, 0, bird.z);
  if (x < -20 || x > R.W + 20 || y < -20 || y > R.H + 20) return;
  const P = LARGER * R.ppm;
  const peck = Math.sin(6 * bird.ritmo * bird.t) > 0.7 ? 0.06 * P : 0;
  const blob = (color: string, dx: number, dy: number, rx: number, ry: number, turn = 0): void => {
    g.fillStyle = color;
    g.beginPath();
    g.ellipse(x + dx * P, y + dy * P, rx * P, ry * P, turn, 0, 2 * Math.PI);
    g.fill();
  };

  blob('rgba(0,0,0,0.2)', 0, 0, 0.18, 0.08);
  if (bird.tipo === 'quero') {
    g.strokeStyle = '#C46A5A';
    g.lineWidth = 1;
    g.beginPath();
    for (const leg of [-0.04, 0.05]) {
      g.moveTo(x + leg * P, y);
      g.lineTo(x + leg * P, y - 0.22 * P);
    }
    g.stroke();
    blob('#8D8F86', 0, -0.3, 0.2, 0.1, -0.2);
    blob('#F2F2EE', 0.02, -0.26, 0.11, 0.06);
    g.fillStyle = '#151515';
    g.fillRect(x + 0.05 * P, y - 0.38 * P, 0.09 * P, 0.1 * P);
    disc(g, x + 0.15 * P, y - 0.44 * P + peck, 0.065 * P, '#151515');
  } else {
    blob('#6E7178', 0, -0.12, 0.16, 0.09);
    disc(g, x + 0.13 * P, y - 0.2 * P + peck, 0.06 * P, '#4D7A6E');
  }
}

/** Metres of span; radians a second and size of the wing beat; width of the wings as a share of the span. */
const FLIGHT = {
  urubu: { size: 1.8, beat: 1.2, reach: 0.15, width: 0.16, color: '#141414' },
  quero: { size: 0.8, beat: 16, reach: 1, width: 0.12, color: '#2A2A2A' },
  pombo: { size: 0.6, beat: 20, reach: 1, width: 0.12, color: '#5B5E66' },
} as const;

export function desenhaAvesVoo(scene: Cenario, g: Context): void {
  const { cam } = scene.R;
  scene.aves.forEach((bird, i) => {
    if (bird.voo && (bird.x - cam.x) ** 2 + (bird.z - cam.z) ** 2 <= 160 ** 2) drawFlying(scene, g, bird, i);
  });
}

function drawFlying({ R, clima }: Cenario, g: Context, bird: SceneBird, i: number): void {
  const { x, y } = R.toScreen(bird.x, bird.y, bird.z);
  if (x < -40 || x > R.W + 40 || y < -40 || y > R.H + 40) return;
  const { size, beat, reach, width, color } = FLIGHT[bird.tipo];
  const P = R.ppm;
  const w = P * size;
  const up = Math.sin(beat * bird.t + i) * reach * w * 0.6;

  if (clima.sombra > 0.05) {
    const under = R.toScreen(bird.x + SOMBRA.x * bird.y, 0, bird.z + SOMBRA.z * bird.y);
    g.fillStyle = `rgba(0,0,0,${(clima.sombra * 0.5).toFixed(3)})`;
    g.beginPath();
    g.ellipse(under.x, under.y, 0.8 * w, 0.3 * w, 0, 0, 2 * Math.PI);
    g.fill();
  }

  g.strokeStyle = bird.gaivota ? '#F2F2EE' : color;
  g.lineWidth = Math.max(1, w * width);
  g.beginPath();
  g.moveTo(x - w, y - up);
  g.quadraticCurveTo(x - 0.4 * w, y - 0.3 * up - 0.15 * w, x, y);
  g.quadraticCurveTo(x + 0.4 * w, y - 0.3 * up - 0.15 * w, x + w, y - up);
  g.stroke();

  if (bird.tipo === 'quero') {
    g.fillStyle = '#F0F0EA';
    for (const bar of [-0.5, 0.2]) g.fillRect(x + bar * w, y - 0.3 * up, 0.3 * w, 0.05 * P);
  } else if (bird.tipo === 'urubu' && !bird.gaivota) {
    g.fillStyle = '#BDBDB5';
    for (const tip of [-1, 0.82]) g.fillRect(x + tip * w, y - up - 1, 0.18 * w, 2);
  }
}
