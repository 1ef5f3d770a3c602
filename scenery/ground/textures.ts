// The textures of the ground, each painted once for the page. They tile without a seam.

import { baked, discard, imutavel, type Picture } from '../../render/baked.ts';
import { hex, rgba } from '../../render/colors.ts';
import { withState, type Context } from '../../render/view.ts';
import { Rnd } from '../random.ts';

/** The one set of the page. A texture whose graphics memory was lost is painted again when it is next asked for. */
export const groundTextures = {
  get grama(): Picture {
    return texture('grama', 512, (g) => grass(g, 11, '#557A34'));
  },
  /** Mown in stripes. */
  get gramaViva(): Picture {
    return texture('gramaViva', 512, (g) => {
      grass(g, 12, '#4F8433');
      g.fillStyle = 'rgba(255,255,220,0.05)';
      for (let y = 0; y < 512; y += 32) g.fillRect(0, y, 512, 16);
    });
  },
  get mata(): Picture {
    return texture('mata', 256, woods);
  },
  get asfalto(): Picture {
    return texture('asfalto', 4 * 256, asphalt);
  },
  get asfaltoVelho(): Picture {
    return texture('asfaltoVelho', 128, (g) => noise(g, 128, '#5C5D61', 0.18, 15, 300));
  },
  get brita(): Picture {
    return texture('brita', 128, gravel);
  },
  get concreto(): Picture {
    return texture('concreto', 128, (g) => noise(g, 128, '#9C9A94', 0.12, 17, 200));
  },
  get urbano(): Picture {
    return texture('urbano', 128, (g) => noise(g, 128, '#8F8D88', 0.1, 19, 260));
  },
};

export type GroundTextureSet = Readonly<typeof groundTextures>;

/** Sky in the water on a road; nothing where it is only damp. */
export function wetSheen(): Picture {
  return texture('sheen', 512, (g) => {
    const rnd = new Rnd(18);
    for (let i = 0; i < 90; i++) {
      const r = 14 + rnd.next() * 60;
      blob(g, 512, rnd.next() * 512, rnd.next() * 512, r, (0.2 + 0.2 * rnd.next()) * r, 'rgba(172,196,222,0.10)');
    }
  });
}

function texture(name: string, size: number, paint: (g: Context) => void): Picture {
  return baked(`ground ${name}`, size, size, paint);
}

/** The colour with a brightness of its own for every pixel, and light and dark dots. */
function noise(g: Context, size: number, color: string, variation: number, seed: number, dots: number): void {
  const rnd = new Rnd(seed);
  const base = hex(color);
  const pixels = g.createImageData(size, size);
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4) {
    const k = 1 + (rnd.next() - 0.5) * variation;
    for (let c = 0; c < 3; c++) data[i + c] = base[c]! * k;
    data[i + 3] = 255;
  }
  g.putImageData(pixels, 0, 0);
  for (let dot = 0; dot < dots; dot++) {
    g.fillStyle = rnd.next() < 0.5 ? 'rgba(255,255,255,0.10)' : 'rgba(0,0,0,0.12)';
    const side = Math.floor(1 + rnd.next() * 2);
    g.fillRect(Math.floor(rnd.next() * size), Math.floor(rnd.next() * size), side, side);
  }
}

function grass(g: Context, seed: number, color: string): void {
  const size = 512;
  noise(g, size, color, 0.14, seed, 0);
  const rnd = new Rnd(seed + 1);
  for (let i = 0; i < 46; i++) {
    const x = rnd.next() * size;
    const y = rnd.next() * size;
    const r = 30 + rnd.next() * 90;
    const tone = rnd.pick(BLOTCHES);
    const alpha = 0.05 + rnd.next() * 0.09;
    acrossSeams(size, (dx, dy) => {
      const spot = g.createRadialGradient(x + dx, y + dy, 0, x + dx, y + dy, r);
      spot.addColorStop(0, rgba(tone, alpha));
      spot.addColorStop(1, rgba(tone, 0));
      g.fillStyle = spot;
      g.fillRect(x + dx - r, y + dy - r, 2 * r, 2 * r);
    });
  }
  for (let i = 0; i < 260; i++) {
    const x = rnd.next() * size;
    const y = rnd.next() * size;
    const r = 2 + rnd.next() * 9;
    blob(g, size, x, y, r, 0.6 * r, rnd.next() < 0.5 ? 'rgba(255,255,190,0.045)' : 'rgba(0,30,0,0.06)');
  }
  for (let i = 0; i < 3600; i++) {
    g.fillStyle = rnd.next() < 0.6 ? 'rgba(20,50,10,0.25)' : 'rgba(200,230,120,0.18)';
    g.fillRect(rnd.next() * size, rnd.next() * size, 1, 2);
  }
}

/** Four by four pieces of asphalt under one more, enlarged and faint, so that no eye finds the repeat. */
function asphalt(g: Context): void {
  const size = 256;
  const piece = imutavel(size, size, (small) => paintAsphalt(small, size));
  g.fillStyle = g.createPattern(piece, 'repeat')!;
  g.fillRect(0, 0, 4 * size, 4 * size);
  g.globalAlpha = 0.45;
  g.drawImage(piece, 0, 0, 4 * size, 4 * size);
  g.globalAlpha = 1;
  discard(piece);
}

function paintAsphalt(g: Context, size: number): void {
  noise(g, size, '#45464B', 0.22, 14, 1400);
  const rnd = new Rnd(21);
  for (let i = 0; i < 70; i++) {
    const color = rnd.next() < 0.5 ? 'rgba(0,0,0,0.05)' : 'rgba(255,255,255,0.03)';
    const x = rnd.next() * size;
    const y = rnd.next() * size;
    const rx = 4 + rnd.next() * 16;
    const ry = 3 + rnd.next() * 8;
    blob(g, size, x, y, rx, ry, color, rnd.next() * 3);
  }
}

function gravel(g: Context): void {
  const size = 128;
  noise(g, size, '#B9A27A', 0.18, 16, 0);
  const rnd = new Rnd(16);
  for (let i = 0; i < 1100; i++) {
    const v = Math.floor(150 + rnd.next() * 90);
    g.fillStyle = rgba([v, 0.9 * v, 0.72 * v], 1);
    g.fillRect(rnd.next() * size, rnd.next() * size, 1 + rnd.next() * 2, 1 + rnd.next() * 1.5);
  }
}

function woods(g: Context): void {
  const size = 256;
  noise(g, size, '#2C4A22', 0.2, 13, 0);
  const rnd = new Rnd(13);
  for (let i = 0; i < 520; i++) {
    const x = rnd.next() * size;
    const y = rnd.next() * size;
    const r = 3 + rnd.next() * 8;
    blob(g, size, x, y, r, r, rnd.pick(LEAVES));
  }
}

const BLOTCHES = [
  [150, 140, 70],
  [30, 70, 20],
  [110, 150, 60],
  [120, 100, 60],
] as const;
const LEAVES = ['rgba(20,40,14,0.5)', 'rgba(60,96,40,0.45)', 'rgba(36,64,26,0.5)', 'rgba(90,120,50,0.3)'] as const;

/** A soft ellipse that goes on at the opposite edge. */
function blob(g: Context, size: number, x: number, y: number, rx: number, ry: number, color: string, turn = 0): void {
  acrossSeams(size, (dx, dy) => {
    if (Math.abs(x + dx - size / 2) > size / 2 + rx + ry || Math.abs(y + dy - size / 2) > size / 2 + rx + ry) return;
    withState(g, () => {
      g.translate(x + dx, y + dy);
      g.rotate(turn);
      g.scale(rx, ry);
      g.fillStyle = softFill(g, color);
      g.fillRect(-1.4, -1.4, 2.8, 2.8);
    });
  });
}

/** The colour around the origin, fading out beyond a radius of 1. */
function softFill(g: Context, color: string): CanvasGradient {
  const fill = g.createRadialGradient(0, 0, 0.5, 0, 0, 1.4);
  fill.addColorStop(0, color);
  fill.addColorStop(1, color.replace(/[\d.]+\)$/, '0)'));
  return fill;
}

/** Draws a thing at its place and wherever else it shows in a square that meets itself at its edges. */
export function acrossSeams(size: number, draw: (dx: number, dy: number) => void): void {
  for (const dx of [-size, 0, size]) for (const dy of [-size, 0, size]) draw(dx, dy);
}
