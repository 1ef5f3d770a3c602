// The faces: one strong colour, an emblem, a name that can be read from a car at speed.
import { brandRotation } from '../../scenery/boards/brands.ts';
import { EMBLEMS } from './emblems.ts';

/** Pixels of a picture. On a board it is stretched to about half as wide again, so it is drawn for that width and squeezed. */
const W = 1024;
const H = 300;
const WIDE = 1470;

interface Look {
  emblem: string;
  /** Ground from left to right, ink of the name, ink of the emblem and the colour under it. */
  ground: [string, string];
  ink: string;
  mark: string;
  pattern: 'stripes' | 'dots' | 'chevrons' | 'rays' | 'blocks';
}

const LOOKS: Record<string, Look> = {
  muzzo: { emblem: 'cat', ground: ['#FF2BD1', '#6A0FB5'], ink: '#FFD64A', mark: '#FFD64A', pattern: 'stripes' },
  binance: { emblem: 'candles', ground: ['#F7C531', '#EFAE12'], ink: '#111114', mark: '#111114', pattern: 'blocks' },
  solana: { emblem: 'sunrise', ground: ['#6B2BE0', '#12C98B'], ink: '#FFFFFF', mark: '#FFFFFF', pattern: 'rays' },
  eth: { emblem: 'orbit', ground: ['#EEF1FF', '#C9D3FF'], ink: '#26337F', mark: '#4C63E6', pattern: 'chevrons' },
  bitcoin: { emblem: 'coins', ground: ['#FF9A1F', '#F27A05'], ink: '#FFFFFF', mark: '#FFFFFF', pattern: 'dots' },
  doge: { emblem: 'paw', ground: ['#FFE07A', '#F4BE2E'], ink: '#5A3608', mark: '#5A3608', pattern: 'dots' },
  doge2: { emblem: 'bone', ground: ['#2E1E0C', '#5A3608'], ink: '#FFD54F', mark: '#FFFFFF', pattern: 'stripes' },
  shiba: { emblem: 'gate', ground: ['#F23A2E', '#B8140F'], ink: '#FFFFFF', mark: '#FFFFFF', pattern: 'rays' },
  pepe: { emblem: 'lily', ground: ['#1FA34A', '#0C6B33'], ink: '#FFFFFF', mark: '#C8FF5A', pattern: 'dots' },
  launchpad: { emblem: 'rocket', ground: ['#08130E', '#0F2A1C'], ink: '#39FF14', mark: '#FFFFFF', pattern: 'chevrons' },
  memecore: { emblem: 'speech', ground: ['#FFFFFF', '#FFF0A6'], ink: '#14110A', mark: '#FF4B1F', pattern: 'blocks' },
};

function paintFace(name: string, look: Look): string {
  const canvas = document.createElement('canvas');
  canvas.width = W;
  canvas.height = H;
  const g = canvas.getContext('2d')!;
  g.scale(W / WIDE, 1);
  const ground = g.createLinearGradient(0, 0, WIDE, 0);
  look.ground.forEach((color, k) => ground.addColorStop(k, color));
  g.fillStyle = ground;
  g.fillRect(0, 0, WIDE, H);
  paintPattern(g, look);

  g.font = '900 168px Unbounded';
  g.textBaseline = 'alphabetic';
  const { width, actualBoundingBoxAscent: tall } = g.measureText(name);
  const radius = 100;
  const gap = 56;
  const squeeze = Math.min(1.1, (WIDE - 110 - 2 * radius - gap) / width);
  const left = (WIDE - 2 * radius - gap - width * squeeze) / 2;

  g.save();
  g.translate(left + radius, H / 2);
  g.scale(radius, radius);
  EMBLEMS[look.emblem]!(g, look.mark, look.ground[0]);
  g.restore();

  g.translate(left + 2 * radius + gap, H / 2 + tall / 2);
  g.transform(squeeze, 0, -0.12, 1, 0, 0);
  g.fillStyle = 'rgba(0,0,0,0.22)';
  g.fillText(name, 7, 7);
  g.fillStyle = look.ink;
  g.fillText(name, 0, 0);
  return canvas.toDataURL('image/webp', 0.86);
}

/** Faint enough to leave the name alone, strong enough that no face is a plain colour. */
function paintPattern(g: CanvasRenderingContext2D, { pattern, ink }: Look): void {
  g.save();
  g.fillStyle = ink;
  g.strokeStyle = ink;
  g.globalAlpha = 0.13;
  const slant = (x: number, w: number): void => {
    g.beginPath();
    for (const [dx, y] of [[90, 0], [90 + w, 0], [w - 90, H], [-90, H]] as const) g.lineTo(x + dx, y);
    g.fill();
  };
  if (pattern === 'stripes') for (const [x, w] of [[60, 26], [110, 60], [WIDE - 330, 130], [WIDE - 170, 50], [WIDE - 90, 20]] as const) slant(x, w);
  if (pattern === 'dots') {
    for (let x = 0; x < WIDE; x += 34) {
      const r = 15 * Math.abs(x / WIDE - 0.5) * 1.9;
      for (let y = 0; y <= H; y += 34) {
        g.beginPath();
        g.arc(x + (y % 68 ? 17 : 0), y, r, 0, 2 * Math.PI);
        g.fill();
      }
    }
  }
  if (pattern === 'chevrons') {
    g.lineWidth = 30;
    for (const x of [30, 110, WIDE - 250, WIDE - 170, WIDE - 90]) {
      g.beginPath();
      g.moveTo(x, -20);
      g.lineTo(x + 100, H / 2);
      g.lineTo(x, H + 20);
      g.stroke();
    }
  }
  if (pattern === 'rays') {
    for (let k = 0; k < 28; k += 2) {
      g.beginPath();
      g.moveTo(0.2 * WIDE, H);
      for (const edge of [k, k + 1]) g.lineTo(0.2 * WIDE + 2000 * Math.cos((edge * Math.PI) / 28), H - 2000 * Math.sin((edge * Math.PI) / 28));
      g.fill();
    }
  }
  if (pattern === 'blocks') for (const [x, w] of [[0, 46], [WIDE - 46, 46]] as const) g.fillRect(x, 0, w, H);
  g.restore();
  g.fillStyle = ink;
  g.fillRect(0, 0, WIDE, 12);
  g.fillRect(0, H - 12, WIDE, 12);
}

const faces = brandRotation(false).marcas.map(({ k, t }) => [k, paintFace(t, LOOKS[k]!)]);
Object.assign(globalThis, { pictures: Object.fromEntries(faces) });
