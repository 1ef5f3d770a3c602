// Races that count are driven in a car of one's own: which cars the wallet owns, and the way to another one. The game
// server decides; this shows it before a player is turned away.
import { content } from '../../content/content.ts';
import { assetUrl } from '../../render/images.ts';
import { state } from '../../race/state.ts';
import { messageOf } from '../../ui/attempt.ts';
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { whileOff } from '../../ui/focus.ts';
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { element } from '../../ui/page.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { tokensOf } from '../../wallet/amounts.ts';
import { CONFIG, CRIAR_CARTEIRA } from '../../wallet/config.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { solana } from '../../wallet/solana-config.ts';
import type { OwnedVehicles } from '../../wallet/economy/vehicles.ts';
import styles from './veiculos.css' with { type: 'text' };

wear(styles);

const PRICE = `${tokensOf(BigInt(content.VEICULO.precoRaw))} ${CONFIG.SYMBOL}`;

/** What the server last said, and of whose cars; `itens` is null while nobody knows. */
const owned = { by: null as string | null, itens: null as OwnedVehicles['itens'] | null, gratis: false };
/** A car is being claimed or bought. */
let ocupado = false;
let required = false;

const calls = () => import('../../wallet/economy/vehicles.ts');

const tem = (driver: string): boolean => Boolean(owned.itens?.[driver]);

/** Without an answer the last one stays, but not that of another wallet. */
async function carregar(): Promise<OwnedVehicles | null> {
  const address = playerAddress();
  if (!address || !solana.SERVER || address !== owned.by) owned.itens = null;
  owned.by = address;
  if (!address || !solana.SERVER) return null;
  const reply = await calls().then(({ ownedVehicles }) => ownedVehicles(address)).catch(() => null);
  if (reply && address === owned.by) Object.assign(owned, { itens: reply.itens, gratis: reply.gratisDisponivel });
  return reply;
}

/** Shows in the driver select which cars are not the player's, where races need one. */
function marcar(needed: boolean): void {
  required = needed;
  paintLocks();
  if (needed) void carregar().then(paintLocks);
}

function paintLocks(): void {
  for (const tile of element('driver-grid').querySelectorAll<HTMLElement>('.zv-t')) {
    const locked = required && owned.itens !== null && !tem(tile.dataset['id']!);
    tile.classList.toggle('zv-bloq', locked);
    tile.querySelector('.zv-lock')?.remove();
    if (locked) tile.append(h('span', { class: 'zv-lock' }, icon('padlock'), owned.gratis ? T('FREE') : PRICE));
  }
}

let asking = false;

/** Lets the player go on with a car of their own; else offers it. */
async function exigir(driver: string, next: () => void): Promise<void> {
  if (!playerAddress()) return abrirModal(driver, next)(T('connect your wallet first'), true);
  if (asking) return;
  asking = true;
  element('b-to-stage').setAttribute('aria-busy', 'true');
  await carregar();
  asking = false;
  element('b-to-stage').removeAttribute('aria-busy');
  if (!stillChosen(driver)) return;
  if (!owned.itens) abrirModal(driver, next)(T('could not read your vehicles; try again'), true);
  else if (tem(driver)) next();
  else abrirModal(driver, next);
}

type Tell = (text: string, wrong?: boolean) => void;

let open: Dialog | null = null;

/** Offers what the player can have right now. Answers how to tell them how it goes. */
function abrirModal(id: string, next: () => void): Tell {
  open?.close();
  const free = owned.gratis;
  const worth = globalThis.ZNK_PRECO?.usdt(content.VEICULO.precoRaw);
  const frame = dialog({ id: 'veic', title: content.DRIVERS.find((driver) => driver.id === id)?.name ?? id });
  const told = h('p', { class: 'told', role: 'status' });
  const tell: Tell = (text, wrong = false) => {
    if (!frame.isOpen) return toast(text, wrong ? 'harm' : undefined);
    told.className = `told ${wrong ? 'wrong' : ''}`;
    told.textContent = text;
  };
  frame.body.append(
    h('img', { src: assetUrl(`drivers/${id}.webp`), alt: '' }),
    h(
      'div',
      null,
      h('h3', null, T(free ? 'YOUR FIRST VEHICLE IS FREE' : 'VEHICLE LOCKED')),
      !free && h('p', { class: 'ui-sum' }, h('b', { class: 'ui-num' }, PRICE.split(' ')[0]), ` ${CONFIG.SYMBOL}`),
      !free && worth && h('p', null, worth),
      h('p', null, T(free ? CLAIM : BURN)),
      told,
      !playerAddress() && h('a', { href: CRIAR_CARTEIRA, target: '_blank', rel: 'noopener noreferrer' }, T('NO WALLET YET? CREATE ONE FREE'), ' →'),
    ),
  );
  const get = async (): Promise<void> => {
    if (ocupado) return;
    if (!playerAddress()) return tell(T('connect your wallet first'), true);
    ocupado = true;
    try {
      const { buyVehicle, claimFree } = await calls();
      await (free ? claimFree : buyVehicle)(id, tell);
      await carregar();
      frame.close();
      open?.close();
      marcar(required);
      if (stillChosen(id)) next();
    } catch (error) {
      tell(messageOf(error) || T('the burn did not go through'), true);
    } finally {
      ocupado = false;
    }
  };
  frame.footer.append(
    h('button', { class: 'ui-btn', on: { click: frame.close } }, T('CANCEL')),
    h('button', { class: 'ui-btn main', autofocus: free, on: { click: () => void whileOff(frame.box.querySelectorAll('button'), get) } }, T(free ? 'CLAIM FREE VEHICLE' : 'BURN & BUY')),
  );
  open = frame;
  frame.open();
  return tell;
}

const CLAIM = 'Arcade and $MUZZO tables need a vehicle you own. Claim this one for free; more cost 5,000 $MUZZO each.';
const BURN = 'Arcade and $MUZZO tables need a vehicle you own. It is burned from your wallet once, and the car is yours forever.';

/** Answers take their time: by then the player may be elsewhere, or want another driver. */
const stillChosen = (driver: string): boolean => state.screen === 's-garage' && state.driver === driver && !document.querySelector('.ui-veil.on');

onWalletChange(() => {
  if (required && playerAddress() !== owned.by) marcar(true);
});

export const veiculos = { carregar, tem, marcar, exigir };
export type Vehicles = typeof veiculos;
