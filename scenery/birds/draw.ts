// How birds look on the ground and in the air, until live sprites have come: then `dressing/birds.ts` draws them.

import { disc, oval, poly } from '../../render/shapes.ts';
import type { Context, Point } from '../../render/view.ts';
import { SOMBRA, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import type { SceneBird } from './birds.ts';

/** Birds are drawn larger than life, so that they can be seen at all. */
const LARGER = 1.6;

export function desenhaAveChao({ R }: Surface, g: Context, bird: SceneBird): void {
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

/** Half a span in metres; radians a second and strength of the wing beat; colours of the bird and of the marks on its wings. */
const FLIGHT = {
  urubu: { size: 1.8, beat: 1.2, reach: 0.15, color: '#1B1A1C', mark: '#BDBDB5', from: 0.8, to: 0.97 },
  quero: { size: 0.8, beat: 16, reach: 1, color: '#2A2A2A', mark: '#F0F0EA', from: 0.3, to: 0.62 },
  pombo: { size: 0.6, beat: 20, reach: 1, color: '#5B5E66', mark: '#8A8E98', from: 0.3, to: 0.6 },
} as const;
const GULL = { color: '#F2F2EE', mark: '#5A5F68' };

/** The right half of a bird from above, in half spans: across, and along its flight. */
const HALF = [[0, 0.34], [0.07, 0.28], [0.1, 0.17], [0.48, 0.24], [0.8, 0.16], [1, -0.02], [0.84, -0.08], [0.45, -0.07], [0.12, -0.14], [0.12, -0.42]] as const;
const OUTLINE = [...HALF, ...HALF.map(([across, along]) => [-across, along] as const).reverse()];

export function desenhaAvesVoo(scene: Surface & Pick<Air, 'clima'> & { aves: readonly SceneBird[] }, g: Context): void {
  const { cam } = scene.R;
  scene.aves.forEach((bird, i) => {
    if (bird.voo && (bird.x - cam.x) ** 2 + (bird.z - cam.z) ** 2 <= 160 ** 2) drawFlying(scene, g, bird, i);
  });
}

function drawFlying({ R, clima }: Surface & Pick<Air, 'clima'>, g: Context, bird: SceneBird, i: number): void {
  const { x, y } = R.toScreen(bird.x, bird.y, bird.z);
  if (x < -40 || x > R.W + 40 || y < -40 || y > R.H + 40) return;
  const { size, beat, reach, from, to, ...plumage } = FLIGHT[bird.tipo];
  const { color, mark } = bird.gaivota ? GULL : plumage;

  if (clima.sombra > 0.05) {
    const under = R.toScreen(bird.x + SOMBRA.x * bird.y, 0, bird.z + SOMBRA.z * bird.y);
    oval(g, under.x, under.y, 0.8 * size * R.ppm, 0.3 * size * R.ppm, `rgba(0,0,0,${(clima.sombra * 0.5).toFixed(3)})`);
  }

  // A soaring bird flies along its circle.
  const heading = bird.tipo === 'urubu' ? bird.ang + (Math.sign(bird.ritmo) * Math.PI) / 2 : bird.ang;
  const [ahead, aside] = [Math.cos(heading) * size, Math.sin(heading) * size];
  const lift = Math.sin(beat * bird.t + i) * reach * size * 0.6;
  const at = (across: number, along: number): Point =>
    R.toScreen(bird.x + ahead * along - aside * across, bird.y + lift * across ** 2, bird.z + aside * along + ahead * across);
  g.fillStyle = color;
  poly(g, OUTLINE.map(([across, along]) => at(across, along)));
  g.fillStyle = mark;
  for (const side of [-1, 1]) poly(g, [at(side * from, 0.12), at(side * to, 0.04), at(side * to, -0.04), at(side * from, -0.05)]);
}
