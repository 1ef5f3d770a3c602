// The mode picker while it is open: what is chosen, what a press does, and a watch over wallet and server.
import type { ModeChoice } from '../../race/neighbours.ts';
import { state } from '../../race/state.ts';
import { fetchAhead } from '../../render/images.ts';
import { semErro } from '../../ui/attempt.ts';
import { focusOnward, isFocusLost } from '../../ui/focus.ts';
import { newView } from '../../ui/new-view.ts';
import { wear } from '../../ui/wear.ts';
import { pressConnect } from '../../wallet/connection.ts';
import { tell } from '../hook.ts';
import { paintCity, paintCar } from './backdrop.ts';
import { countUp, stopCount } from './count-up.ts';
import { artOf, buildDoors, type Doors } from './doors.ts';
import { listen, type Origin } from './input.ts';
import { center, layOut, measure, watchLayout } from './layout.ts';
import { ORDEM, type Chosen } from './mode-table.ts';
import styles from './modes.css' with { type: 'text' };
import { assinatura, enderecoConectado, situacao } from './status.ts';

/** Milliseconds: between two looks at wallet and server, and how long a wallet may take before its race is off. */
const WATCH = 500;
const PATIENCE = 300_000;

let doors: Doors | null = null;
let sel: ModeChoice | null = null;
let aoEscolher: Chosen | undefined;
/** Had the focus before. */
let antes: Element | null = null;
/** Starts by itself once a wallet is there. */
let entrarAoConectar: { id: ModeChoice; ate: number } | null = null;
let ultimo = '';
let stopKeys = (): void => {};
let watching = false;
let followsPanel = false;

const isOpen = (): boolean => doors?.isOpen() ?? false;

/** Has the pictures at hand before anybody asks for them. */
export const prepare = (): Promise<unknown> => Promise.all(ORDEM.map((id) => fetchAhead(artOf(id))));

export function open(chosen?: Chosen): void {
  const all = (doors ??= build());
  watch();
  globalThis.ZNK_RESTAURAR_CARTEIRA?.();
  if (!globalThis.ZNK_MESA_MODOS) semErro(() => globalThis.pedirModosDeMesa?.());
  aoEscolher = chosen;
  if (!isOpen()) antes = document.activeElement;
  all.paint();
  paintStatus();
  paintCity(all.city, state.stage);
  sel = null;
  select(state.apostaReal ? 'real' : state.arcade ? 'arcade' : 'treino', 'abrir');
  ultimo = assinatura();
  document.body.classList.add('modo-aberto');
  all.overlay.classList.add('on');
  newView();
  stopKeys();
  stopKeys = listen(all, { select, act, back, hovers: (id) => tell(globalThis.ZNK_MODO_HOOKS, 'onModeHover', id) });
  layOut(all);
  requestAnimationFrame(() => {
    if (!isOpen() || !sel) return;
    center(all, sel, 'instant');
    all.of(sel).panel.focus({ preventScroll: true });
  });
}

function build(): Doors {
  wear(styles);
  const all = buildDoors((door) => paintCar(door.car, door.art));
  document.body.append(all.overlay);
  watchLayout(all, (id) => select(id, 'rolagem'));
  return all;
}

export function close(): void {
  if (!isOpen()) return;
  entrarAoConectar = null;
  aoEscolher = undefined;
  stopKeys();
  stopCount();
  // A hidden button would still take the next key.
  const { activeElement: held } = document;
  if (held instanceof HTMLElement && doors!.overlay.contains(held)) held.blur();
  doors!.overlay.classList.remove('on');
  document.body.classList.remove('modo-aberto');
}

function back(): void {
  close();
  if (antes instanceof HTMLElement) antes.focus({ preventScroll: true });
  if (isFocusLost()) focusOnward();
}

function choose(id: ModeChoice): void {
  const chosen = aoEscolher;
  tell(globalThis.ZNK_MODO_HOOKS, 'onModeStart', id);
  close();
  chosen?.(id);
}

function select(id: ModeChoice, origin: Origin): void {
  if (!doors) return;
  const changed = id !== sel;
  sel = id;
  doors.mark(id);
  doors.paintStrip(id);
  if (!changed) return;
  if (origin !== 'abrir') tell(globalThis.ZNK_MODO_HOOKS, 'onModeSelect', id);
  if (id === 'arcade') countUp(doors.of(id).line, isOpen);
  if (origin !== 'rolagem' && origin !== 'abrir') center(doors, id, 'smooth');
  measure(doors);
}

/** The mode's button, or a second press on its door. How things stand is asked again: they may have changed since they were painted. */
function act(id: ModeChoice): void {
  globalThis.ZNK_RESTAURAR_CARTEIRA?.();
  const { acao } = situacao(id);
  if (acao === 'jogar') return choose(id);
  if (acao === 'nada') return doors!.refuse(id);
  entrarAoConectar = { id, ate: Date.now() + PATIENCE };
  tell(globalThis.ZNK_MODO_HOOKS, 'onWalletConnect');
  // The modes that need a wallet ask it for a signature next.
  void pressConnect({ signs: true });
}

function paintStatus(): void {
  doors!.paintStatus();
  if (sel) doors!.paintStrip(sel);
  measure(doors!);
}

/** Wallets and servers don't say when they change. */
function watch(): void {
  const repaint = (): void => {
    if (!isOpen()) return;
    ultimo = assinatura();
    paintStatus();
  };
  const panel = globalThis.ZNK_WALLET_PANEL;
  if (panel && !followsPanel) {
    followsPanel = true;
    panel.onChange(repaint);
  }
  if (watching) return;
  watching = true;
  // Its words may come after the screen.
  globalThis.ZNK_I18N?.aoTrocar(() => {
    doors!.paint();
    repaint();
  });
  setInterval(() => {
    if (!isOpen()) return;
    globalThis.ZNK_RESTAURAR_CARTEIRA?.();
    if (assinatura() !== ultimo) repaint();
    enterAfterConnecting();
  }, WATCH);
}

/** Not for whoever has looked at another mode meanwhile. */
function enterAfterConnecting(): void {
  const pending = entrarAoConectar;
  if (!pending || !enderecoConectado()) return;
  entrarAoConectar = null;
  if (Date.now() < pending.ate && sel === pending.id && situacao(pending.id).acao === 'jogar') choose(pending.id);
}
