// The figures of the performance meter, and what they come to.
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import styles from './meter-panel.css' with { type: 'text' };
import { state } from '../state.ts';

wear(styles);

/** Updates that the shown figures look back on. */
const KEPT = 4;
const MOST_RATIO = 3;

const [GREEN, AMBER, RED, GREY] = ['#39FF88', '#FFC53D', '#FF3B4E', '#6E6788'];
/** Bounds of green and amber. */
const GRADES = { fps: [55, 40], worst: [34, 60], ping: [90, 180], tps: [55, 50] } as const;

/** Of the frames since the last update: their number, the gaps between them, the longest and the long ones. */
interface Sample {
  n: number;
  soma: number;
  pior: number;
  travadas: number;
}

interface TableFigures {
  ping: number | null;
  tps: number | null;
  queue: number | null;
}

let hist: { fps: number | null; pior: number }[] = [];
/** The table's tick at the last update, and when that was. */
let before: { tick: number; at: number } | null = null;
const panel = h('div', { id: 'perf', 'data-no-i18n': true });
document.body.append(panel);

export function forget(): void {
  hist = [];
}

export function paint({ n, soma, pior, travadas }: Sample): void {
  hist = [...hist, { fps: n > 0 ? Math.round(n / (soma / 1000)) : null, pior }].slice(-KEPT);

  const counted = hist.flatMap(({ fps }) => fps ?? []);
  const fps = counted.length > 0 ? Math.round(counted.reduce((sum, one) => sum + one, 0) / counted.length) : null;
  const worst = Math.max(...hist.map((one) => one.pior));
  const table = tableFigures(performance.now());
  const [words, color] = verdict(fps, table);
  fill(
    panel,
    h('p', null,
      figure(fps, 'fps'), ' FPS · ', T('worst'), ' ', figure(Math.round(worst), 'worst'), ' ms',
      travadas > 0 && [' · ', h('b', { style: { color: AMBER } }, `${T('stutters')} ×${travadas}`)],
    ),
    h('p', null,
      table && ['ping ', figure(table.ping, 'ping'), table.ping !== null && ' ms', ' · ', figure(table.tps, 'tps'), ' tps · ', `${T('queue')} ${table.queue ?? '—'} · `],
      screenSize(),
    ),
    h('small', { style: { color } }, T(words)),
  );
}

/** Null away from a table's race. */
function tableFigures(now: number): TableFigures | null {
  const link = globalThis.ZNK_MESA?.estado();
  // A line that was left stays as it was.
  if (link?.fase !== 'correndo' || state.kind?.pausable) {
    before = null;
    return null;
  }
  const rate = before && now > before.at ? Math.round(((link.tick - before.tick) * 1000) / (now - before.at)) : null;
  before = { tick: link.tick, at: now };
  return { ping: link.rtt, tps: rate !== null && rate < 0 ? null : rate, queue: link.atrasoFila };
}

/** The device comes first: one that can't draw is slow whatever the line does. */
function verdict(fps: number | null, table: TableFigures | null): [words: string, color: string] {
  const ping = table?.ping ?? 0;
  if (fps !== null && fps < 40) return ['bottleneck: RENDERING (device)', RED];
  if (ping > 220 || (table?.tps ?? Infinity) < 50) return ['bottleneck: NETWORK', RED];
  if (ping > 120) return ['network at the limit', AMBER];
  if (fps !== null && fps < 55) return ['rendering at the limit', AMBER];
  return ['all good', GREEN];
}

function figure(value: number | null, kind: keyof typeof GRADES): HTMLElement {
  return h('b', { style: { color: grade(value, GRADES[kind]) } }, value ?? '—');
}

function grade(value: number | null, [green, amber]: readonly [number, number]): string {
  if (value === null || !Number.isFinite(value)) return GREY;
  const reaches = (bound: number): boolean => (green > amber ? value >= bound : value <= bound);
  return reaches(green) ? GREEN : reaches(amber) ? AMBER : RED;
}

function screenSize(): string {
  const canvas = document.getElementById('game') as HTMLCanvasElement | null;
  const ratio = Math.min(MOST_RATIO, devicePixelRatio || 1);
  return `${canvas ? `${canvas.width}×${canvas.height}` : ''}${ratio > 1 ? ` @${ratio}x` : ''}`;
}
