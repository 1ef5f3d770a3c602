// The cat that stands in for a driver's picture: one cat for all, dressed by the driver's own record.
import type { DriverDef, DriverFace } from '../../content/drivers.ts';
import { rgba } from '../../render/colors.ts';

type G = CanvasRenderingContext2D;

export const CARD = { w: 190, h: 205 };
export const GOLD = '#FFC53D';
/** The card's centre line, about which most of a cat is mirrored. */
const MIDDLE = CARD.w / 2;

const SHOULDERS = 'M0 205C6 168 34 152 72 150H118C156 152 184 168 190 205Z';
const NECK = 'M80 124H110V158Q95 166 80 158Z';
const EAR = 'M54 84L50 28Q72 38 86 58Z';
const EAR_INSIDE = 'M59 74L57 41Q69 48 77 60Z';
const HEAD = 'M95 50C122 50 137 66 137 88C137 112 121 132 95 138C69 132 53 112 53 88C53 66 68 50 95 50Z';
const TUFT = 'M55 92L38 108L52 107L46 118L64 112Z';
const HAIR = 'M62 56C34 66 32 108 26 160C40 168 54 166 62 158C56 128 56 100 72 72Z';
const ALMOND = 'M60 84Q74 70 88 90Q72 98 60 84Z';
/** A zigzag of seven points around its centre. */
const CROWN = 'M-11 6L-7-4L-3 2L0-7L3 2L7-4L11 6Z';

export function drawVectorPortrait(g: G, { face, color, crown }: DriverDef): void {
  backdrop(g, color);
  paint(g, SHOULDERS, face.outfitA);
  OUTFITS[face.outfit](g, face.outfitB);
  if (face.hair) both(g, () => paint(g, HAIR, face.hair!));
  paint(g, NECK, face.furDark);
  head(g, face);
  eyes(g, face);
  if (face.shades) shades(g, color);
  if (face.hat === 'visor') visor(g, face.eye);
  if (face.hat === 'kasa') kasa(g);
  if (face.chain) chain(g, face.chain);
  if (crown) drawCrown(g, MIDDLE, 30, 2.6);
  frame(g, 1, 2, rgba(color, 0.55));
}

export function drawCrown(g: G, x: number, y: number, scale = 1): void {
  g.save();
  g.translate(x, y);
  g.scale(scale, scale);
  paint(g, CROWN, GOLD);
  g.restore();
}

/** An outline inside the card's edge. */
export function frame(g: G, inset: number, width: number, color: string): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.strokeRect(inset, inset, CARD.w - 2 * inset, CARD.h - 2 * inset);
}

/** A gradient along a line, from its first colour to its last. */
export function fade(g: G, line: [number, number, number, number], ...colors: string[]): CanvasGradient {
  const gradient = g.createLinearGradient(...line);
  colors.forEach((color, i) => gradient.addColorStop(i / (colors.length - 1), color));
  return gradient;
}

const shape = (path: string): Path2D => new Path2D(path);

function paint(g: G, path: string, fill: string | CanvasGradient): void {
  g.fillStyle = fill;
  g.fill(shape(path));
}

function line(g: G, path: string, color: string, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.lineCap = 'round';
  g.stroke(shape(path));
}

/** Draws the left half, then the same mirrored. */
function both(g: G, draw: () => void): void {
  draw();
  g.save();
  g.translate(CARD.w, 0);
  g.scale(-1, 1);
  draw();
  g.restore();
}

function backdrop(g: G, color: string): void {
  g.fillStyle = fade(g, [0, 0, 0, CARD.h], '#0D0A18', '#05040B');
  g.fillRect(0, 0, CARD.w, CARD.h);
  const halo = g.createRadialGradient(MIDDLE, 92, 8, MIDDLE, 92, 104);
  halo.addColorStop(0, rgba(color, 0.36));
  halo.addColorStop(1, rgba(color, 0));
  g.fillStyle = halo;
  g.fillRect(0, 0, CARD.w, CARD.h);
  for (let y = 20; y < CARD.h; y += 40) line(g, `M-10 ${y + 16}L200 ${y - 16}`, rgba(color, 0.1), 1.5);
}

const OUTFITS: Record<DriverFace['outfit'], (g: G, trim: string) => void> = {
  suit(g, trim) {
    paint(g, 'M76 150H114L95 205Z', '#E9E9F2');
    both(g, () => paint(g, 'M72 148L58 162L90 205H95Z', trim));
  },
  tracksuit(g, trim) {
    paint(g, 'M78 150H112L95 198Z', '#0A0A10');
    both(g, () => line(g, 'M56 154Q26 162 14 205', trim, 5));
  },
  techwear(g, trim) {
    both(g, () => {
      line(g, 'M70 152L52 180L60 205', trim, 2);
      line(g, 'M40 160L28 205', trim, 2);
      paint(g, 'M49 176h6v6h-6Z', trim);
    });
  },
  ronin(g, trim) {
    paint(g, 'M36 158L58 152L150 205H112Z', trim);
    paint(g, 'M62 146Q95 172 128 146L134 162Q95 186 56 162Z', '#E23A48');
    paint(g, 'M122 160L150 196L134 200L112 170Z', '#E23A48');
  },
  gown(g, trim) {
    paint(g, 'M44 205Q46 166 70 164Q95 182 120 164Q144 166 146 205Z', fade(g, [44, 160, 146, 205], '#FFFFFF', '#D8CBA8'));
    line(g, 'M66 164Q95 184 124 164', trim, 3);
  },
  harness(g, trim) {
    both(g, () => line(g, 'M68 151L50 205', trim, 5));
    line(g, 'M56 186H134', trim, 5);
  },
};

function head(g: G, { fur, furDark, belly }: DriverFace): void {
  both(g, () => {
    paint(g, EAR, fur);
    paint(g, EAR_INSIDE, '#5B2531');
    paint(g, TUFT, fur);
  });
  paint(g, HEAD, fade(g, [58, 54, 132, 134], fur, furDark));
  both(g, () => {
    line(g, 'M90 54V66M80 56L82 66', rgba(furDark, 0.85), 3.5);
    g.fillStyle = belly;
    g.beginPath();
    g.ellipse(87, 114, 12, 9, 0, 0, 2 * Math.PI);
    g.fill();
    line(g, 'M76 112Q54 108 34 114M76 117Q56 120 40 128', 'rgba(240,236,225,0.75)', 1);
  });
  paint(g, 'M89 102H101L95 109Z', '#D9556E');
  line(g, 'M95 109V114M95 114A5 5 0 0 1 85 114M95 114A5 5 0 0 0 105 114', rgba('#2A1018', 0.8), 1.6);
}

function eyes(g: G, { eye }: DriverFace): void {
  both(g, () => {
    paint(g, ALMOND, '#0C0A12');
    g.save();
    g.clip(shape(ALMOND));
    g.fillStyle = eye;
    g.beginPath();
    g.arc(75, 85, 7.5, 0, 2 * Math.PI);
    g.fill();
    g.restore();
    paint(g, 'M75 77Q78 85 75 93Q72 85 75 77Z', '#0A0810');
    paint(g, 'M71 80h3v3h-3Z', 'rgba(255,255,255,0.9)');
  });
}

function shades(g: G, color: string): void {
  const lens = 'M56 76H90L86 95Q72 101 61 93Z';
  paint(g, 'M50 72H140V80H50Z', '#0A0A11');
  both(g, () => {
    paint(g, lens, '#0A0A11');
    paint(g, lens, rgba(color, 0.35));
    line(g, lens, rgba(color, 0.9), 1.5);
    line(g, 'M64 80L70 90', 'rgba(255,255,255,0.5)', 2);
  });
}

function visor(g: G, eye: string): void {
  paint(g, 'M48 74Q95 66 142 74L138 98Q95 106 52 98Z', '#0B0F14');
  paint(g, 'M54 80Q95 73 136 80L134 93Q95 99 56 93Z', fade(g, [54, 0, 136, 0], rgba(eye, 0.15), rgba(eye, 0.85), rgba(eye, 0.15)));
  both(g, () => paint(g, 'M64 81L90 89L86 93L66 88Z', rgba(eye, 0.9)));
}

function kasa(g: G): void {
  paint(g, 'M95 18L166 72Q95 88 24 72Z', fade(g, [0, 18, 0, 80], '#C9AE72', '#7E693B'));
  both(g, () => line(g, 'M95 18L40 75M95 18L62 79M95 18L84 81', 'rgba(60,45,20,0.5)', 1.5));
}

function chain(g: G, color: string): void {
  const beads = 13;
  g.fillStyle = color;
  for (let i = 0; i < beads; i++) {
    const angle = (Math.PI * (i + 0.5)) / beads;
    g.beginPath();
    g.arc(MIDDLE - 32 * Math.cos(angle), 146 + 28 * Math.sin(angle), 3.2, 0, 2 * Math.PI);
    g.fill();
  }
  paint(g, 'M84 174H106V188H84Z', color);
  g.fillStyle = '#0A0810';
  g.font = 'bold 8px "Chakra Petch", monospace';
  g.textAlign = 'center';
  g.fillText('$M', MIDDLE, 184);
}
