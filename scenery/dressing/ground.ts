// What the layer adds to the ground's tiles: shadows of its things, covers and dirt on the road.

import { oval, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { ISO_Y } from '../../render/projection.ts';
import { lightOf, stamp } from '../../render/effects/light.ts';
import { addPolygon, dentro, janela, SOMBRA, uv, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Road } from '../track/analysis.ts';
import type { Air } from '../weather/weather.ts';
import { hash2 } from './dice.ts';
import type { EnvProp } from './place-props.ts';
import type { Blob, Puddle, RoadDetails } from './place-road.ts';
import { spriteScales } from './scales.ts';

/** Half the width on the screen of a ground circle a metre wide to each side. */
const ROUND = Math.SQRT2;
/** Metres of the shadow of a post. */
const SLENDER = 0.45;
/** Metres above the ground. */
const LIFT = 0.01;

type Near = (at: GroundPoint, margin: number) => boolean;

/** Whether a place lies in the tile, or a margin in metres from it. */
function nearTile(scene: Surface): Near {
  // Taken once for all tests of one drawing pass; a test made for one tile must not be kept for
  // the next.
  const window = janela(scene);
  return ({ x, z }, margin) => {
    const { u, v } = uv(scene, x, z);
    return dentro({ u0: u - margin, u1: u + margin, v0: v - margin, v1: v + margin }, window);
  };
}

/**
 * For each thing near the tile, the shadow cast by the sun goes down first and the dark spot at
 * its foot over it. The spot is drawn even without sun, so that nothing seems to float.
 */
export function chaoAmb(scene: Surface & Air, g: Context, props: readonly EnvProp[]): void {
  const { R, clima } = scene;
  const isNear = nearTile(scene);
  const sun = clima.sombra > 0.02 ? clima.sombra : 0;
  const foot = lightOf('under a thing', [[0, 'rgba(6,8,10,0.5)'], [1, 'rgba(6,8,10,0)']]);
  const shade = lightOf('shadow of a thing', [[0, 'rgba(8,14,12,0.7)'], [0.7, 'rgba(8,14,12,0.62)'], [1, 'rgba(8,14,12,0)']]);
  for (const { x, z, P } of props) {
    // The wide margin lets a thing that stands outside the tile still throw its shadow into it; a
    // smaller one could cut shadows off at the tile's edge.
    if (!isNear({ x, z }, 12)) continue;
    // A thing without a height counts as half as high as it is wide: 3 metres wide gives 1.5,
    // before scaling.
    const h = (P.H ?? (P.W ?? 0) / 2) * spriteScales.props;
    const at = R.toScreen(x, 0, z);
    if (sun > 0 && P.H) {
      strokeLine(g, at, R.toScreen(x + SOMBRA.x * h, 0, z + SOMBRA.z * h), `rgba(8,14,12,${(0.7 * sun).toFixed(3)})`, SLENDER * R.ppm);
    } else if (sun > 0 && !P.open) {
      const middle = R.toScreen(x + (SOMBRA.x / 2) * h, 0, z + (SOMBRA.z / 2) * h);
      // The stain grows with height: a radius of 0.5 and a height of 1 make 0.8 metres. It is
      // centred halfway along the shadow.
      const rx = (P.r + 0.3 * h) * R.ppm * ROUND;
      stamp(g, shade, middle.x - rx, middle.y - 0.9 * rx * ISO_Y, 2 * rx, 1.8 * rx * ISO_Y, sun);
    }
    const rx = (P.open ? 0.8 : 1.15) * P.r * R.ppm * ROUND;
    g.drawImage(foot, at.x - rx, at.y - rx * ISO_Y, 2 * rx, 2 * rx * ISO_Y);
  }
}

type RoadScene = Surface & Pick<Site, 'pista0' | 'tr'> & Pick<Road, 'faixas' | 'zBlocos'> & { readonly molhado: boolean };

/**
 * Paints from the bottom up: rubber, oil, covers, drains, kerb dirt, and the puddles last, so that
 * water darkens whatever it covers. Each kind has its own margin, by how far it spreads from its
 * place.
 */
export function pistaAmb(scene: RoadScene, g: Context, { borracha, oleo, bueiros, grelhas }: RoadDetails, puddles: readonly Puddle[]): void {
  const isNear = nearTile(scene);
  const blob = ({ x, z, r }: Blob, color: string, across = ROUND, down = ROUND * ISO_Y, right = 0): void => {
    const at = scene.R.toScreen(x, 0, z);
    const k = r * scene.R.ppm;
    oval(g, at.x + right * k, at.y, across * k, down * k, color);
  };
  for (const bit of borracha) if (isNear(bit, 1)) blob(bit, 'rgba(14,14,16,0.55)', 1.4, 0.8);
  for (const stain of oleo) {
    if (!isNear(stain, 3)) continue;
    stain.b.forEach((spot, k) => {
      blob(spot, 'rgba(10,10,14,0.22)');
      // On a wet road each spot also gets a flatter sheen, moved right by about 0.28 of its
      // radius, green and purple in turn.
      if (scene.molhado) blob(spot, k % 2 === 1 ? 'rgba(120,60,160,0.08)' : 'rgba(40,150,140,0.08)', 0.6 * ROUND, 0.26 * ROUND, 0.2 * ROUND);
    });
  }
  for (const cover of bueiros) if (isNear(cover, 1)) paintManhole(scene, g, cover);
  for (const drain of grelhas) if (isNear(drain.a, 2)) paintDrain(scene, g, drain);
  paintKerbDirt(scene, g);
  g.fillStyle = 'rgba(12,16,24,0.38)';
  for (const puddle of puddles) {
    if (!isNear(puddle, 5)) continue;
    tracePuddle(scene, g, puddle);
    // One fill for each puddle, so its overlapping blobs don't darken twice.
    g.fill();
  }
}

/** The union of its blobs, as one path. */
export function tracePuddle({ R }: Surface, g: Context, { b }: Puddle, dx = 0, dy = 0): void {
  g.beginPath();
  for (const { x, z, r } of b) {
    const at = R.toScreen(x, 0, z);
    const rx = r * R.ppm * ROUND;
    // Starts at the point where the ellipse begins; otherwise a line would join each blob to the
    // one before.
    g.moveTo(at.x + dx + rx, at.y + dy);
    g.ellipse(at.x + dx, at.y + dy, rx, rx * ISO_Y, 0, 0, 2 * Math.PI);
  }
}

function paintManhole({ R }: Surface, g: Context, { x, z, r }: Blob): void {
  const at = R.toScreen(x, 0, z);
  const rx = r * R.ppm * ROUND;
  const ry = rx * ISO_Y;
  oval(g, at.x, at.y, 1.15 * rx, 1.15 * ry, '#2B2C30');
  oval(g, at.x, at.y, rx, ry, '#4A4B50');
  for (const row of [-0.64, -0.32, 0, 0.32, 0.64]) {
    // Half a chord of the round cover, kept to 80%: at row 0.64 the root is about 0.77, so the
    // groove reaches about 0.61 of the radius to each side.
    const half = 0.8 * rx * Math.sqrt(1 - row * row);
    strokeLine(g, { x: at.x - half, y: at.y + row * ry }, { x: at.x + half, y: at.y + row * ry }, 'rgba(20,20,24,0.8)', Math.max(1, 0.035 * R.ppm));
  }
  g.strokeStyle = 'rgba(200,200,205,0.25)';
  g.beginPath();
  // Canvas angles run clockwise from the right, so this arc lies on the upper edge.
  g.ellipse(at.x, at.y, rx, ry, 0, 1.05 * Math.PI, 1.75 * Math.PI);
  g.stroke();
}

const GRATING = { wide: 0.36, slats: 5 };

function paintDrain({ R }: Surface, g: Context, { a, b, l }: RoadDetails['grelhas'][number]): void {
  // The 1 avoids a division by zero where both ends coincide; the drain then has no width.
  const long = Math.hypot(b.x - a.x, b.z - a.z) || 1;
  // Towards the middle of the road.
  const nx = (l * (b.z - a.z) * GRATING.wide) / long;
  const nz = (-l * (b.x - a.x) * GRATING.wide) / long;
  const inner = ({ x, z }: GroundPoint): GroundPoint => ({ x: x + nx, z: z + nz });
  g.beginPath();
  addPolygon(R, g, [a, b, inner(b), inner(a)]);
  g.fillStyle = '#1C1D21';
  g.fill();
  g.strokeStyle = '#5A5B60';
  g.lineWidth = Math.max(1, 0.04 * R.ppm);
  for (let k = 1; k <= GRATING.slats; k++) {
    // Five slats stand at sixths of the length, from 1/6 to 5/6, so none falls on an end.
    const t = k / (GRATING.slats + 1);
    const from = { x: a.x + (b.x - a.x) * t, z: a.z + (b.z - a.z) * t };
    const to = inner(from);
    const [p, q] = [R.toScreen(from.x, 0, from.z), R.toScreen(to.x, 0, to.z)];
    // The slats join the path that still holds the outline, so the single stroke below draws the
    // frame too. A new path here would lose it.
    g.moveTo(p.x, p.y);
    g.lineTo(q.x, q.y);
  }
  g.stroke();
}

/** A dark edge towards the road, a light one towards the grass, and rubber where cars ran over. */
function paintKerbDirt(scene: RoadScene, g: Context): void {
  const { R, tr, pista0, faixas, zBlocos } = scene;
  const { asfalto: A, zebra: Z } = pista0;
  const window = janela(scene);
  // A section without kerb blocks adds nothing.
  const blocks = faixas.filter(({ caixa }) => dentro(caixa, window)).flatMap(({ i }) => zBlocos[i] ?? []);
  const edge = (u: number, color: string, down: number): void => {
    g.beginPath();
    for (const { s0, s1, l } of blocks) {
      const at = (s: number): Point => {
        // `l` is the side of the road as a sign, so `u` counts outwards from the middle on either
        // side.
        const { x, z } = tr.pointAt(s, l * u);
        return R.toScreen(x, LIFT, z);
      };
      const [a, b] = [at(s0), at(s1)];
      g.moveTo(a.x, a.y + down);
      g.lineTo(b.x, b.y + down);
    }
    g.strokeStyle = color;
    g.lineWidth = Math.max(1, 0.07 * R.ppm);
    g.stroke();
  };
  edge(A - 0.15, 'rgba(0,0,0,0.35)', 1);
  edge(A + Z, 'rgba(255,255,255,0.22)', 0);
  g.beginPath();
  for (const { s0, s1, l } of blocks) {
    // The hash depends on the block alone, so a block that spans two tiles is dirty in both or in
    // neither. About a third of them are.
    if (hash2(s0, l) >= 0.35) continue;
    // The rubber starts 0.1 metres inside the road's edge and narrows along the block, from 0.6 to
    // 0.45 of the kerb's width.
    const corners = [[s0, A - 0.1], [s1, A - 0.1], [s1, A + 0.45 * Z], [s0, A + 0.6 * Z]] as const;
    addPolygon(R, g, corners.map(([s, u]) => tr.pointAt(s, l * u)), LIFT);
  }
  g.fillStyle = 'rgba(18,18,20,0.2)';
  g.fill();
}
