// Item icons painted by the game itself, on a square that reaches from 0 to 1: dark steel, gold and neon.

import type { PickupKind } from '../../sim/pickups.ts';
import { withState, type Context } from '../view.ts';
import { pintarMina } from './icon-mine.ts';
import { pintarMissil } from './icon-missile.ts';
import { along, crown, fillStroke, glow, GOLD, INK, noGlow, outline, STEEL, type XY } from './icon-tools.ts';

/**
 * Lays down a path and leaves the painting to its caller, which may fill and stroke the same path
 * several times. It has to begin its own path, or the previous shape would be painted again.
 */
type Trace = (g: Context) => void;

interface Badge {
  plate: Trace;
  symbol: Trace;
  neon: string;
  light: string;
  highlight: readonly [XY, XY];
  /** Painted between plate and symbol. */
  between?: Trace;
}

/** A plate with a gold rim. */
function placa(g: Context, trace: Trace, neon: string, size: number): void {
  g.lineJoin = 'round';
  trace(g);
  // The blur is a share of the icon's side: 0.07 at 256 pixels gives about 18. The dark fill casts
  // the glow, then the steel covers that fill without casting another.
  glow(g, neon, 0.07, size);
  g.fillStyle = '#0B0C12';
  g.fill();
  noGlow(g);
  g.fillStyle = along(g, [0.2, 0.1], [0.8, 0.9], STEEL);
  g.fill();
  g.strokeStyle = INK;
  g.lineWidth = 0.05;
  g.stroke();
  // Narrower on the same line: a dark edge stays on both sides of the rim.
  g.strokeStyle = along(g, [0.2, 0.1], [0.8, 0.9], GOLD);
  // Of the 0.05 of ink, 0.009 remains on either side, a good two pixels at 256.
  g.lineWidth = 0.032;
  g.stroke();
}

function simbolo(g: Context, trace: Trace, neon: string, light: string, size: number): void {
  trace(g);
  glow(g, neon, 0.06, size);
  g.fillStyle = neon;
  g.fill();
  noGlow(g);
  // The colours sit at fixed heights, 0.2 to 0.8, whatever the symbol's size. The repair cross
  // shows the full run; the shield's bar, from 0.44 to 0.58, stays close to pure neon.
  g.fillStyle = along(g, [0, 0.2], [0, 0.8], [light, neon, '#0B0C12']);
  g.fill();
  g.strokeStyle = 'rgba(7,6,11,0.9)';
  g.lineWidth = 0.012;
  g.stroke();
}

function brilhoSuperior(g: Context, [from, to]: readonly [XY, XY]): void {
  g.strokeStyle = 'rgba(255,255,255,0.7)';
  g.lineWidth = 0.012;
  g.lineCap = 'round';
  outline(g, [from, to], false);
  g.stroke();
}

/**
 * Turns the description into a painter that works from back to front: plate, optional line,
 * symbol, highlight. The optional line is stroked but never filled, so the plate's steel shows
 * through it.
 */
function badge({ plate, symbol, neon, light, highlight, between }: Badge): IconPainter {
  return (g, size) => {
    placa(g, plate, neon, size);
    if (between) {
      glow(g, neon, 0.05, size);
      g.strokeStyle = neon;
      g.lineWidth = 0.02;
      between(g);
      g.stroke();
      noGlow(g);
    }
    simbolo(g, symbol, neon, light, size);
    brilhoSuperior(g, highlight);
  };
}

const BOLT: readonly XY[] = [[0.62, 0.07], [0.24, 0.55], [0.47, 0.55], [0.36, 0.93], [0.78, 0.4], [0.54, 0.4]];
const HEXAGON: readonly XY[] = [[0.5, 0.07], [0.88, 0.34], [0.88, 0.66], [0.5, 0.93], [0.12, 0.66], [0.12, 0.34]];

const pintarNitro = badge({
  plate: (g) => outline(g, BOLT),
  // Shrinks the bolt towards the middle of the square, so the plate forms a border around it:
  // (0.62, 0.07) becomes about (0.59, 0.18).
  symbol: (g) => outline(g, BOLT.map(([x, y]) => [0.5 + (x - 0.5) * 0.74, 0.5 + (y - 0.5) * 0.74])),
  neon: '#39FF88',
  light: '#EFFFF5',
  highlight: [[0.3, 0.46], [0.52, 0.14]],
});

const pintarReparo = badge({
  plate(g) {
    // The plate reaches from `a` to `b`, and its corners start bending `cut` before the end: the
    // top edge is straight from 0.24 to 0.76.
    const [a, b, cut] = [0.12, 0.88, 0.12];
    g.beginPath();
    g.moveTo(a + cut, a);
    g.lineTo(b - cut, a);
    g.quadraticCurveTo(b, a, b, a + cut);
    g.lineTo(b, b - cut);
    g.quadraticCurveTo(b, b, b - cut, b);
    g.lineTo(a + cut, b);
    g.quadraticCurveTo(a, b, a, b - cut);
    g.lineTo(a, a + cut);
    g.quadraticCurveTo(a, a, a + cut, a);
    g.closePath();
  },
  symbol(g) {
    // Half the thickness of the cross's arms and half its length. The corners are listed around
    // zero and moved to the middle afterwards, so the cross spans 0.2 to 0.8.
    const [near, far] = [0.1, 0.3];
    const corners: XY[] = [
      [-near, -far], [near, -far], [near, -near], [far, -near], [far, near], [near, near],
      [near, far], [-near, far], [-near, near], [-far, near], [-far, -near], [-near, -near],
    ];
    outline(g, corners.map(([x, y]) => [0.5 + x, 0.5 + y]));
  },
  neon: '#2BFFC0',
  light: '#E8FFF7',
  highlight: [[0.22, 0.2], [0.5, 0.2]],
});

const pintarEscudo = badge({
  plate(g) {
    g.beginPath();
    g.moveTo(0.5, 0.07);
    g.lineTo(0.86, 0.22);
    g.lineTo(0.86, 0.52);
    g.quadraticCurveTo(0.84, 0.78, 0.5, 0.94);
    g.quadraticCurveTo(0.16, 0.78, 0.14, 0.52);
    g.lineTo(0.14, 0.22);
    g.closePath();
  },
  // Repeats the plate's shape on a smaller scale.
  between(g) {
    g.beginPath();
    g.moveTo(0.5, 0.2);
    g.lineTo(0.74, 0.3);
    g.lineTo(0.74, 0.52);
    g.quadraticCurveTo(0.72, 0.7, 0.5, 0.8);
    g.quadraticCurveTo(0.28, 0.7, 0.26, 0.52);
    g.lineTo(0.26, 0.3);
    g.closePath();
  },
  // The ends at 0.28 and 0.72 fit just inside the inner line, whose sides stand at 0.26 and 0.74.
  symbol: (g) => outline(g, [[0.28, 0.44], [0.72, 0.44], [0.72, 0.58], [0.28, 0.58]]),
  neon: '#28E9FF',
  light: '#E6FBFF',
  highlight: [[0.22, 0.26], [0.46, 0.14]],
});

const pintarBlindagem = badge({
  plate: (g) => outline(g, HEXAGON),
  symbol(g) {
    g.beginPath();
    // Both chevrons belong to one path, since a new `beginPath` would drop the first. They are
    // 0.12 thick and 0.15 apart, which leaves a gap of 0.03.
    for (const d of [0, 0.15]) {
      g.moveTo(0.24, 0.52 + d);
      g.lineTo(0.5, 0.27 + d);
      g.lineTo(0.76, 0.52 + d);
      g.lineTo(0.76, 0.64 + d);
      g.lineTo(0.5, 0.39 + d);
      g.lineTo(0.24, 0.64 + d);
      g.closePath();
    }
  },
  neon: '#6FA8FF',
  light: '#EAF2FF',
  highlight: [[0.22, 0.3], [0.46, 0.15]],
});

function pintarMoeda(g: Context, size: number): void {
  const c = 0.5;
  const R = 0.4;
  const disc = (r: number): void => {
    g.beginPath();
    g.arc(c, c, r, 0, 2 * Math.PI);
  };
  // This path serves twice: the dark fill casts the glow, then the gold face and its ink edge go
  // on top.
  disc(R);
  glow(g, 'rgba(255,197,61,0.9)', 0.07, size);
  g.fillStyle = '#3A2503';
  g.fill();
  noGlow(g);
  fillStroke(g, along(g, [c - R, c - R], [c + R, c + R], GOLD), INK, 0.02);
  g.strokeStyle = 'rgba(90,52,4,0.55)';
  g.lineWidth = 0.012;
  // Forty notches, one every 9 degrees, from 0.93 to 0.99 of the radius. `outline` starts a new
  // path for each, so the stroke has to be inside the loop.
  for (let k = 0; k < 40; k++) {
    const angle = (k / 40) * 2 * Math.PI;
    const tick = (r: number): XY => [c + Math.cos(angle) * r * R, c + Math.sin(angle) * r * R];
    outline(g, [tick(0.93), tick(0.99)], false);
    g.stroke();
  }
  disc(0.8 * R);
  // Runs from lower left to upper right, across the rim's direction, so the inner field looks sunk
  // into the coin.
  const field = along(g, [c - 0.8 * R, c + 0.8 * R], [c + 0.8 * R, c - 0.8 * R], ['#8A5A08', '#E8B13A', '#FFF0B0', '#C98A12']);
  fillStroke(g, field, 'rgba(60,34,2,0.9)', 0.014);
  crown(g, c, c, 0.95 * R, 0.62 * R);
  g.fillStyle = '#3A2503';
  g.fill();
  g.beginPath();
  // Rests on the crown's middle point: that tip is at 0.5 - 0.31 * 0.4 = 0.376, and a ball of
  // radius 0.024 centred at 0.352 just touches it.
  g.arc(c, c - 0.31 * R - 0.06 * R, 0.06 * R, 0, 2 * Math.PI);
  g.fillStyle = 'rgba(255,244,194,0.9)';
  g.fill();
  brilhoSuperior(g, [[c - 0.55 * R, c - 0.55 * R], [c - 0.15 * R, c - 0.8 * R]]);
}

/** Paints into a square of 1 by 1; `size` is its side in pixels, which the blur of a glow is given in. */
export type IconPainter = (g: Context, size: number) => void;

/**
 * The painters expect a context already scaled so that 1 is the whole side; `painterOf` in
 * icons.ts does this with 256 and passes the same number as `size`. The type demands an entry for
 * each `PickupKind`.
 */
export const ICON_PAINTERS: Record<PickupKind, IconPainter> = {
  ammo: pintarMissil,
  drop: pintarMina,
  nitro: pintarNitro,
  repair: pintarReparo,
  shield: pintarEscudo,
  armor: pintarBlindagem,
  // `pintarMoeda` leaves its colours and line ends set, so it is wrapped here; the rocket and the
  // mine do this themselves.
  muzzo: (g, size) => withState(g, () => pintarMoeda(g, size)),
};
