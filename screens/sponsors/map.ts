// The map of the open circuit, on the very line that races run on, with each board in its place.
import { content } from '../../content/content.ts';
import { Track } from '../../sim/track.ts';
import { element } from '../../ui/page.ts';
import { h, fill } from '../../ui/h.ts';
import { say, T } from '../../ui/translate.ts';
import { alternar } from './cart.ts';
import { CATEGORY } from './circuits.ts';
import { fmtVal, valorSlot } from './prices.ts';
import { dados, paints, S, type Board } from './state.ts';

/** By what the server says of a board. */
export const STATE: Record<string, [name: string, colour: string] | undefined> = {
  livre: ['Available', '#39FF88'],
  reservado: ['Reserved', '#E7B847'],
  ocupado: ['Taken', '#FF3B4E'],
  desativado: ['Off', '#8D90A6'],
};
const CHOSEN = '#FFD56B';
/**
 * A state that STATE doesn't know gets the colour of 'desativado'; stateOf() then shows the
 * state's own word.
 */
const colourOf = (state: string): string => (STATE[state] ?? STATE['desativado']!)[1];
export const stateOf = ({ id, estado }: Board): string => (isChosen(id) ? T('Selected') : T(STATE[estado]?.[0] ?? estado));
/**
 * Compared by id, since the cart may hold copies: restore() in hold.ts fills it with new objects.
 */
export const isChosen = (id: string): boolean => S.carrinho.some((board) => board.id === id);

/** Page pixels; small maps have less around them. */
const MARGIN = 56;
/**
 * Share of the shorter side. At 300 pixels it gives a margin of 42; from 400 pixels on MARGIN is
 * the smaller and counts.
 */
const MARGIN_SHARE = 0.14;
/**
 * Page pixels at the normal letter size; paintMarker() scales them.
 */
const RADIUS = { premium: 9, pro: 7, starter: 5.5 };
/**
 * Page pixels from the middle of a mark, wider than the mark itself so that a near miss still
 * counts.
 */
const REACH = 22;
/**
 * The letter size in pixels at which marks have their plain size: 13 gives a scale of 1, 19.5
 * gives 1.5.
 */
const LETTERS = 13;

const tracks = new Map<string, Track | null>();

function pistaGeo(id: string): Track | null {
  // Asks has(), not get(), because null is an answer worth keeping: an unknown circuit isn't
  // looked up again.
  if (!tracks.has(id)) {
    const def = content.TRACKS.find((track) => track.id === id);
    tracks.set(id, def ? new Track(def) : null);
  }
  return tracks.get(id)!;
}

/** World to page pixels. */
let mapaInfo: { k: number; ox: number; oz: number } | null = null;

/**
 * Fits the points into the area with one scale for both directions, so the circuit keeps its
 * shape, and centres them. Points 100 wide and 50 high in 800 by 600 have a margin of 56, k =
 * min(6.88, 9.76) = 6.88, and with left and top at 0 the offsets 56 and 128. It needs at least one
 * point.
 */
export function fitMap(points: readonly { x: number; z: number }[], width: number, height: number): NonNullable<typeof mapaInfo> {
  const [xs, zs] = [points.map(({ x }) => x), points.map(({ z }) => z)];
  const [left, top] = [Math.min(...xs), Math.min(...zs)];
  // Points on one straight line have no width or no height; 1 avoids a division by zero.
  const [wide, high] = [Math.max(...xs) - left || 1, Math.max(...zs) - top || 1];
  const margin = Math.min(MARGIN, MARGIN_SHARE * Math.min(width, height));
  const k = Math.min((width - 2 * margin) / wide, (height - 2 * margin) / high);
  return { k, ox: (width - wide * k) / 2 - left * k, oz: (height - high * k) / 2 - top * k };
}

const placeOf = ({ mundo }: Board, { k, ox, oz }: NonNullable<typeof mapaInfo>): [x: number, y: number] => [mundo.cx * k + ox, mundo.cz * k + oz];

/**
 * Besides drawing, this sets mapaInfo, which the pointer listeners use to find boards, so they go
 * by the map as last drawn.
 */
function desenharMapa(canvas: HTMLCanvasElement): void {
  const ratio = Math.min(2, devicePixelRatio || 1);
  // A canvas without a layout measures 0; these sizes stand in for it.
  const [width, height] = [canvas.clientWidth || 800, canvas.clientHeight || 600];
  // Setting the size, even to the same value, empties a canvas and resets its state, so it is set
  // only when it differs. Rounding lets the comparison hold, as canvas sizes are whole numbers.
  if (canvas.width !== Math.round(width * ratio)) canvas.width = Math.round(width * ratio);
  if (canvas.height !== Math.round(height * ratio)) canvas.height = Math.round(height * ratio);
  const g = canvas.getContext('2d')!;
  // From here on all is drawn in page pixels, whatever the density of the screen.
  g.setTransform(ratio, 0, 0, ratio, 0, 0);
  g.clearRect(0, 0, width, height);
  const track = S.pista ? pistaGeo(S.pista) : null;
  const boards = dados()?.slots;
  // Null without a track, which also keeps the pointer from finding boards of the circuit before.
  mapaInfo = track && fitMap(track.pts, width, height);
  if (!track || !mapaInfo) return;

  const { k, ox, oz } = mapaInfo;
  const road = new Path2D();
  // The first lineTo of an empty path only sets its start, so no moveTo is needed.
  for (const { x, z } of track.pts) road.lineTo(x * k + ox, z * k + oz);
  road.closePath();
  g.lineJoin = g.lineCap = 'round';
  const stroke = (colour: string, line: number): void => {
    g.strokeStyle = colour;
    g.lineWidth = line;
    g.stroke(road);
  };
  // Widths are doubled because a stroke lies on both sides of its line. The least widths keep the
  // road visible, with its edge, when the scale is small.
  stroke('#1b1b27', Math.max(6, 2 * track.halfWidth * k));
  stroke('#2c2c3d', Math.max(2, 2 * track.asfalto * k));
  g.setLineDash([10, 12]);
  stroke('#45455e', 1.5);
  // Left on, the dashes would break up the rings around the marks as well.
  g.setLineDash([]);
  const start = track.pts[0]!;
  g.fillStyle = '#F5F7FF';
  g.fillRect(start.x * k + ox - 5, start.z * k + oz - 5, 10, 10);
  // Large windows have larger letters, and signs with them.
  const size = parseFloat(getComputedStyle(canvas).fontSize) / LETTERS;
  // Chosen boards come last and so lie on top of their neighbours. The list is copied, since
  // sort() would reorder the shared one.
  for (const board of [...(boards ?? [])].sort((a, b) => Number(isChosen(a.id)) - Number(isChosen(b.id)))) paintMarker(g, board, mapaInfo, size);
}

function paintMarker(g: CanvasRenderingContext2D, board: Board, fit: NonNullable<typeof mapaInfo>, size: number): void {
  const [x, y] = placeOf(board, fit);
  const chosen = isChosen(board.id);
  const r = RADIUS[board.categoria] * size;
  const more = (pixels: number): number => r + pixels * size;
  // Leaves its opacity set, so whatever is drawn after a ring has to set its own.
  const ring = (radius: number, colour: string, opacity: number): void => {
    g.globalAlpha = opacity;
    g.beginPath();
    // 7 is more than a full turn of about 6.28, which closes the circle.
    g.arc(x, y, radius, 0, 7);
    g.strokeStyle = colour;
    g.lineWidth = 2;
    g.stroke();
  };
  if (S.foco?.id === board.id) {
    ring(more(11), CHOSEN, 0.55);
    ring(more(16), CHOSEN, 0.22);
  }
  // Boards that can't be had are dimmed, but a chosen one never is, whatever its state.
  g.globalAlpha = chosen || board.estado === 'livre' ? 1 : 0.55;
  g.fillStyle = chosen ? CHOSEN : colourOf(board.estado);
  g.beginPath();
  g.arc(x, y, chosen ? more(4) : r, 0, 7);
  g.fill();
  if (chosen) ring(more(4), '#fff', 1);
  g.globalAlpha = 1;
  g.fillStyle = '#05050b';
  // Two figures have to fit into the smallest.
  g.font = `700 ${(board.categoria === 'starter' && !chosen ? 8 : 10) * size}px 'Chakra Petch', monospace`;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillText(String(board.indice), x, y + 0.5);
}

/** The nearest board within reach of the pointer. */
export function nearestBoard(boards: readonly Board[], fit: NonNullable<typeof mapaInfo>, x: number, y: number): Board | null {
  const far = (board: Board): number => Math.hypot(placeOf(board, fit)[0] - x, placeOf(board, fit)[1] - y);
  // Of two boards equally far away the earlier in the list stays. The result may still be beyond
  // REACH, which the next line checks.
  const nearest = boards.reduce<Board | null>((best, board) => (best && far(best) <= far(board) ? best : board), null);
  return nearest && far(nearest) < REACH ? nearest : null;
}

export function setUpMap(): void {
  const canvas = element<HTMLCanvasElement>('mapa');
  const tip = element('dica');
  // Pointer and marks are both measured in page pixels from the canvas's corner, so the density of
  // the screen plays no part.
  const under = (event: MouseEvent): Board | null => {
    const { left, top } = canvas.getBoundingClientRect();
    const boards = dados()?.slots;
    return boards && mapaInfo ? nearestBoard(boards, mapaInfo, event.clientX - left, event.clientY - top) : null;
  };
  canvas.addEventListener('pointermove', (event) => {
    const board = under(event);
    tip.hidden = !board;
    canvas.style.cursor = !board ? '' : board.estado === 'livre' ? 'pointer' : 'not-allowed';
    if (!board) return;
    const [x, y] = placeOf(board, mapaInfo!);
    // placeOf() counts from the canvas's corner; the offsets carry that over to the element around
    // it.
    tip.style.translate = `${x + canvas.offsetLeft}px ${y + canvas.offsetTop}px`;
    tip.textContent = [`#${board.indice}`, T(CATEGORY[board.categoria][0]), fmtVal(valorSlot(board.categoria)), stateOf(board)].join(' · ');
  });
  canvas.addEventListener('pointerleave', () => (tip.hidden = true));
  canvas.addEventListener('click', (event) => {
    const board = under(event);
    // Hands over any board within reach, taken ones too; nothing is sorted out here.
    if (board) alternar(board);
  });
  const redraw = (): void => {
    if (S.atual === 2 && !S.meus) desenharMapa(canvas);
  };
  new ResizeObserver(redraw).observe(canvas);
  // Text on a canvas doesn't change by itself when its font arrives, so the map is drawn again. If
  // loading fails, the figures stay in the fallback font.
  void document.fonts?.load("700 10px 'Chakra Petch'").then(redraw, () => {});
  paints(() => {
    redraw();
    canvas.setAttribute('role', 'img');
    canvas.setAttribute('aria-label', say('Map of the circuit: every board is in the list, too.'));
    const mark = (colour: string, name: string): HTMLElement => h('span', { style: { '--c': colour } }, T(name));
    // The order of the keys in STATE matters: the first three are explained, 'desativado' is left
    // out.
    fill(element('legend'), [mark(CHOSEN, 'Selected'), ...Object.values(STATE).slice(0, 3).map((state) => mark(state![1], state![0]))]);
  });
}
