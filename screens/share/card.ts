// The picture that a player posts after a race: the winner's face over the last frame, and the way to a race of one's own.
import type { SharedRace, ShareBonus } from '../../race/share-bonus.ts';
import { T } from '../../ui/translate.ts';
import { playerLink, ref } from '../account/ref.ts';
import { curto } from './texts.ts';

export interface ShareCardData extends SharedRace {
  /** In English for a card on show, which is painted in each language anew. */
  titulo: string;
  cor: string;
  /** The winner's face, and the last frame. */
  rosto?: HTMLCanvasElement;
  quadro?: HTMLCanvasElement;
  bonus: ShareBonus | null;
}

type Context = CanvasRenderingContext2D;

const [WIDTH, HEIGHT] = [1280, 720];
const TITLE = 'Unbounded, Impact, sans-serif';
const WORDS = '"Chakra Petch", "Segoe UI", Roboto, "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", "Apple SD Gothic Neo", "Malgun Gothic", sans-serif';
const [GOLD, BRASS, CYAN, GREEN] = ['#FFC53D', '#D5AA50', '#28E9FF', '#39FF88'];
const light = (opacity: number): string => `rgba(245, 247, 255, ${opacity})`;
/** Milliseconds for the typefaces to come: without them the system's serve. */
const PATIENCE = 3000;

const FACE = { x: 56, y: 170, side: 300, round: 34 };
/** The column of words beside it. */
const COLUMN = { x: FACE.x + FACE.side + 48, width: 760 };
/** Two slanted lights around their middle. */
const eyes = (): Path2D => new Path2D('M-26-3.5-20-6-4 3-8.5 5-18 2.6ZM26-3.5 20-6 4 3 8.5 5 18 2.6Z');
const CODE = { plate: 188, x: 1046, y: 486, side: 168 };

export async function cartao(d: ShareCardData): Promise<HTMLCanvasElement> {
  const titulo = d.titulo || 'WINNER';
  await fontes([titulo, d.vencedor, d.pista].join());
  const canvas = blank(WIDTH, HEIGHT);
  const g = canvas.getContext('2d')!;
  paintGround(g, d.quadro);
  paintBrand(g);
  paintFace(g, d.cor || GREEN, d.rosto);
  paintWords(g, { ...d, titulo });
  paintCode(g);
  return canvas;
}

/** The title's face comes in parts, by alphabet: it is asked for the letters of the card. */
async function fontes(letters: string): Promise<void> {
  const { fonts } = document;
  if (!fonts) return;
  const coming = Promise.all([fonts.load('800 64px Unbounded', letters), fonts.load('700 28px "Chakra Petch"')]);
  await Promise.race([coming, new Promise((resolve) => setTimeout(resolve, PATIENCE))]).catch(() => {});
}

const blank = (width: number, height: number): HTMLCanvasElement => Object.assign(document.createElement('canvas'), { width, height });

/** Whether it can be drawn without spoiling the card: a photo that its server keeps to itself would forbid the export. */
function limpa(source: HTMLCanvasElement | undefined): source is HTMLCanvasElement {
  if (!source?.width) return false;
  try {
    const probe = blank(1, 1).getContext('2d')!;
    probe.drawImage(source, 0, 0, 1, 1);
    probe.getImageData(0, 0, 1, 1);
    return true;
  } catch {
    return false;
  }
}

function paintGround(g: Context, frame?: HTMLCanvasElement): void {
  g.fillStyle = '#0A0714';
  g.fillRect(0, 0, WIDTH, HEIGHT);
  if (limpa(frame)) paintFrame(g, frame);

  const shade = g.createLinearGradient(0, 0, WIDTH, 0);
  shade.addColorStop(0, 'rgba(8, 5, 18, .94)');
  shade.addColorStop(0.62, 'rgba(8, 5, 18, .72)');
  shade.addColorStop(1, 'rgba(8, 5, 18, .35)');
  const vignette = g.createRadialGradient(WIDTH / 2, HEIGHT / 2, 216, WIDTH / 2, HEIGHT / 2, 684);
  vignette.addColorStop(0, 'rgba(0, 0, 0, 0)');
  vignette.addColorStop(1, 'rgba(0, 0, 0, .55)');
  for (const layer of [shade, vignette]) {
    g.fillStyle = layer;
    g.fillRect(0, 0, WIDTH, HEIGHT);
  }
}

/** More vivid than it was, since all of it lies in the shade. */
function paintFrame(g: Context, frame: HTMLCanvasElement): void {
  const scale = Math.max(WIDTH / frame.width, HEIGHT / frame.height);
  const [width, height] = [frame.width * scale, frame.height * scale];
  g.save();
  for (const [blend, strength] of [['source-over', 1], ['color-dodge', 0.9], ['screen', 0.4]] as const) {
    g.globalCompositeOperation = blend;
    g.globalAlpha = strength;
    g.drawImage(frame, (WIDTH - width) / 2, (HEIGHT - height) / 2, width, height);
  }
  g.restore();
}

function rounded(g: Context, x: number, y: number, side: number, round: number): void {
  g.beginPath();
  if (g.roundRect) g.roundRect(x, y, side, side, round);
  else g.rect(x, y, side, side);
}

function paintBrand(g: Context): void {
  const band = g.createLinearGradient(0, 0, WIDTH, 0);
  [CYAN, BRASS, GOLD].forEach((color, i) => band.addColorStop(i / 2, color));
  g.fillStyle = band;
  g.fillRect(0, 0, WIDTH, 6);

  const gold = g.createLinearGradient(0, 50, 0, 84);
  ['#FFE9A8', GOLD, BRASS].forEach((color, i) => gold.addColorStop(i / 2, color));
  write(g, 'ZINKO VIREZ OVIV', { x: 56, y: 82, font: `800 40px ${TITLE}`, fill: gold });
  write(g, 'MUZZO CAT · $MUZZO · SOLANA', { x: 58, y: 112, font: `700 18px ${WORDS}`, fill: light(0.7) });
  const host = curto(ref.JOGO).replace(/[/?#].*/s, '');
  write(g, host, { x: 58, y: 664, font: `700 16px ${WORDS}`, fill: light(0.55) });
}

function paintFace(g: Context, color: string, face?: HTMLCanvasElement): void {
  const { x, y, side, round } = FACE;
  g.save();
  rounded(g, x, y, side, round);
  g.fillStyle = '#120C22';
  g.shadowColor = color;
  g.shadowBlur = 40;
  g.fill();
  g.shadowBlur = 0;
  g.save();
  g.clip();
  // A portrait has a frame of its own, which stays outside; where it is higher than wide the chest goes, not the ears.
  const wide = side + 12;
  if (limpa(face)) g.drawImage(face, x - 6, y - 6, wide, Math.max(wide, (wide * face.height) / face.width));
  else paintEyes(g, color);
  g.restore();
  g.strokeStyle = color;
  g.lineWidth = 5;
  g.stroke();
  g.restore();
}

/** Whoever is not seen has two lights in the dark. */
function paintEyes(g: Context, color: string): void {
  const { x, y, side } = FACE;
  g.translate(x + side / 2, y + side / 2);
  g.scale(3.6, 3.6);
  g.fillStyle = g.shadowColor = color;
  g.shadowBlur = 30;
  g.fill(eyes());
}

function paintWords(g: Context, { titulo, cor, vencedor, pista, sub, premio, minhaPos, meuNome }: ShareCardData): void {
  const { x, width } = COLUMN;
  const line = (text: string, y: number, size: number, face: string, fill: string): void =>
    write(g, text, { x, y, fill, font: caber(g, text, width, size, face) });
  line(titulo, 258, 92, TITLE, cor || GREEN);
  line(vencedor ?? '', 330, 54, TITLE, '#fff');
  line([pista, sub].filter(Boolean).join(' · '), 376, 26, WORDS, light(0.85));
  if (premio) line(premio, 436, 46, TITLE, GOLD);
  if (!minhaPos || minhaPos === 1 || !meuNome) return;
  write(g, `${meuNome} · P${minhaPos}`, { x, y: premio ? 474 : 426, font: `700 22px ${WORDS}`, fill: light(0.75) });
}

function paintCode(g: Context): void {
  const link = playerLink();
  const code = document.createElement('canvas');
  if (!qr(code, link, CODE.side)) return;
  const { x, y, plate, side } = CODE;
  const edge = (plate - side) / 2;
  g.save();
  g.shadowColor = 'rgba(0, 0, 0, .5)';
  g.shadowBlur = 24;
  g.fillStyle = '#fff';
  rounded(g, x, y, plate, 18);
  g.fill();
  g.restore();
  g.imageSmoothingEnabled = false;
  g.drawImage(code, x + edge, y + edge, side, side);
  g.imageSmoothingEnabled = true;

  g.textAlign = 'right';
  write(g, T('RACE WITH MY LINK'), { x: 1028, y: 566, font: `800 24px ${TITLE}`, fill: '#fff' });
  const short = curto(link);
  write(g, short, { x: 1028, y: 604, font: caber(g, short, 560, 24, WORDS), fill: CYAN });
}

/** Draws a text as a QR code, about `px` wide; null where nobody can. */
export function qr(canvas: HTMLCanvasElement, text: string, px = 220): boolean | null {
  try {
    return globalThis.ZNK_QR?.desenhar(canvas, text, { px }) ?? null;
  } catch {
    return null;
  }
}

/** The largest font in which a text fits. */
function caber(g: Context, text: string, width: number, largest: number, face: string): string {
  const weight = face === TITLE ? 800 : 700;
  for (let size = largest; ; size -= 2) {
    g.font = `${weight} ${size}px ${face}`;
    if (size - 2 <= 14 || g.measureText(text).width <= width) return g.font;
  }
}

function write(g: Context, text: string, { x, y, font, fill }: { x: number; y: number; font: string; fill: string | CanvasGradient }): void {
  g.save();
  Object.assign(g, { font, fillStyle: fill, shadowColor: 'rgba(0, 0, 0, .6)', shadowBlur: 12 });
  g.fillText(text, x, y);
  g.restore();
}
