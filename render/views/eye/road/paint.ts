// What is painted on the road: kerbs, edge lines, the finish line, boost pads. Always point by point, so that it never changes its shape.

import type { Context } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill } from '../batch.ts';
import { cam, perto } from '../camera.ts';
import { mundo } from '../world.ts';
import { faixa, runs } from './ground.ts';

/** Metres up to which it is seen. */
const REACH = 300;
/** Metres up to which a kerb's white blocks can be told from its red ones. */
const BLOCKS = { seen: 190, mirrored: 60 };
/** Metres of a kerb's blocks, a line, and a chequer. */
const BLOCK = 1.8;
const LINE = 0.3;
const CHEQUER = { length: 1.2, rows: [-2, -1, 0, 1], columns: 12 };
/** An arrow on a boost pad, ahead of its place, and metres from one to the next. */
const CHEVRON = { tip: 1.8, notch: 0.8, every: 3 };
const RED = '#cc2a30';
const WHITE = '#ececee';

export function paintMarkings(g: Context): void {
  const { track, v, n, zeb } = mundo;
  const A = track.asfalto;
  const Z = track.zebra;
  const near: { i: number; j: number }[] = [];
  for (let i = 0; i < n; i++) if (perto(v[i]!.x, v[i]!.z, REACH, 25)) near.push({ i, j: (i + 1) % n });
  const blocks = cam.espelho ? BLOCKS.mirrored : BLOCKS.seen;
  const stretches = runs(near, ({ i }) => Z > 0 && zeb[i] === 1);

  abreLote(g);
  for (const { way, look: kerb } of stretches) {
    if (!kerb) continue;
    faixa(g, way, -A - Z, -A, RED, 0.012);
    faixa(g, way, A, A + Z, RED, 0.012);
  }
  fechaLote();
  abreLote(g);
  for (const { way, look: kerb } of stretches) {
    if (kerb) way.slice(1).forEach((j, k) => perto(v[way[k]!]!.x, v[way[k]!]!.z, blocks, 25) && zebraBranca(g, way[k]!, j, A, Z));
    else {
      faixa(g, way, -A, -A + LINE, WHITE, 0.01);
      faixa(g, way, A - LINE, A, WHITE, 0.01);
    }
  }
  fechaLote();
  finishLine(g);
  boostPads(g);
}

/** The white blocks of a kerb. They are numbered by lap distance, so that none moves with the way in which the road is cut. */
export function zebraBranca(g: Context, i: number, j: number, A: number, Z: number): void {
  const a = mundo.v[i]!;
  const b = mundo.v[j]!;
  const from = mundo.s[i]!;
  // The strip that closes the lap ends at its beginning.
  const to = mundo.s[j]! > from ? mundo.s[j]! : from + Math.hypot(b.x - a.x, b.z - a.z);
  const at = (t: number, u: number): void =>
    corner(a.x + a.nx * u + (b.x - a.x + (b.nx - a.nx) * u) * t, 0.012, a.z + a.nz * u + (b.z - a.z + (b.nz - a.nz) * u) * t);
  for (let block = Math.floor(from / BLOCK); block * BLOCK < to; block++) {
    if (block % 2 === 0) continue;
    const t0 = Math.max(0, (block * BLOCK - from) / (to - from));
    const t1 = Math.min(1, (block * BLOCK + BLOCK - from) / (to - from));
    for (const [u0, u1] of [[-A - Z, -A], [A, A + Z]] as const) {
      at(t0, u0);
      at(t1, u0);
      at(t1, u1);
      at(t0, u1);
      fill(g, WHITE);
    }
  }
}

function finishLine(g: Context): void {
  const { track } = mundo;
  const { length, rows, columns } = CHEQUER;
  const width = (2 * track.asfalto) / columns;
  for (const [color, odd] of [['#f4f4f6', false], ['#111114', true]] as const) {
    abreLote(g);
    for (const row of rows) {
      for (let c = 0; c < columns; c++) {
        if (odd && (c + row) % 2 === 0) continue;
        const s = row * length;
        const u = c * width - track.asfalto;
        const { x, z } = track.pointAt(s, u);
        if (!perto(x, z, REACH)) continue;
        for (const [along, aside] of [[0, 0], [length, 0], [length, width], [0, width]] as const) onLap(s + along, u + aside, 0.01);
        fill(g, color);
      }
    }
    fechaLote();
  }
}

function onLap(s: number, u: number, height: number): void {
  const { x, z } = mundo.track.pointAt(s, u);
  corner(x, height, z);
}

function boostPads(g: Context): void {
  abreLote(g);
  for (const { s, len, u, w } of mundo.track.pads) {
    for (let k = 0; k < len; k += CHEVRON.every) {
      const { x, z } = mundo.track.pointAt(s + k, u - w / 2);
      if (!perto(x, z, REACH)) break;
      onLap(s + k, u - w / 2, 0.02);
      onLap(s + k + CHEVRON.tip, u, 0.02);
      onLap(s + k, u + w / 2, 0.02);
      onLap(s + k + CHEVRON.notch, u, 0.02);
      fill(g, 'rgba(40,233,255,0.75)');
    }
  }
  fechaLote();
}
