// The workshop: levels chosen, their price, their time left.
import { audio } from '../../audio/audio.ts';
import { content } from '../../content/content.ts';
import type { ShowroomOptions } from '../../render/cars/showroom.ts';
import type { UpgradeLevels } from '../../sim/header.ts';
import { sim } from '../../sim/sim.ts';
import { messageOf, semErro } from '../../ui/attempt.ts';
import { focusOnward, isFocusLost } from '../../ui/focus.ts';
import { fill, h } from '../../ui/h.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { element, girado, isTouch, onClick } from '../../ui/page.ts';
import { profile } from '../../race/profile.ts';
import { state } from '../../race/state.ts';
import { economy, upgCustoAberto, upgEscolha, upgPagos, upgRelogio, upgResta } from '../../race/upgrades.ts';
import { LOJA_PRECO } from '../../wallet/economy/coins.ts';
import { followWithLights, onDelivery, type Goods } from '../../wallet/payments/progress.ts';
import { driverById } from '../drivers/driver-select.ts';
import { lateView } from '../late-view.ts';
import { refill } from '../refill.ts';
import { carOf, setTurntables } from '../drivers/turntable.ts';
import type { GarageContext } from './view/context.ts';
import '../screens.css';
import './workshop.css';

type Key = keyof UpgradeLevels;

/** In the order of the screen. */
const UPG_META: Record<Key, { name: string; desc: string; color: string }> = {
  engine: { name: 'ENGINE', desc: 'top speed + acceleration', color: '#FF3B4E' },
  tires: { name: 'TYRES', desc: 'grip + drift control', color: '#28E9FF' },
  armor: { name: 'ARMOR', desc: 'how much you survive', color: '#39FF88' },
  nitro: { name: 'NITRO', desc: 'boost top end + duration', color: '#FFC53D' },
};
/**
 * String keys come back in the order they were written, so the entries of UPG_META also set the
 * order of the rows. The cast is needed because Object.keys is typed as plain strings.
 */
const KEYS = Object.keys(UPG_META) as Key[];
/** Milliseconds left from which the countdown warns. */
const ENDING = 3_600_000;

/** Levels that count are never given back. */
const within = (key: Key, level: number): number => Math.max(upgPagos()[key], Math.min(sim.UPGRADE[key].max, level));

/**
 * Answers false until setUpWorkshop puts the real check in its place, so an earlier buildShop
 * simply builds.
 */
let coming = (): boolean => false;

/**
 * Call it once: it adds listeners and starts an interval that nothing here clears.
 */
export function setUpWorkshop(): void {
  // The loaded module is published on globalThis, where buildShop looks for it. buildShop is also
  // what lateView calls when loading has ended, well or badly, if the screen is up then.
  coming = lateView('s-shop', () => import('./garagem.ts').then(({ garagem }) => (globalThis.ZNK_GARAGEM_VIEW = garagem)), buildShop);
  element('s-shop').classList.toggle('loja', economy.currency === 'coins');
  followWithLights(element('s-shop').querySelector('.ui-gaze')!);
  // Makes a click handler that writes a level for each key into the current choice, in place, and
  // then rebuilds the screen from it.
  const set = (level: (key: Key) => number) => (): void => {
    const chosen = upgEscolha();
    for (const key of KEYS) chosen[key] = level(key);
    audio.sfx.ui();
    buildShop();
  };
  onClick('b-upg-max', set(() => content.QUEIMA.maxNivel));
  // Goes back to what is paid, not to nothing: with 2 paid and 4 chosen it leaves 2, and row then
  // prices no open level.
  onClick('b-upg-zero', set((key) => upgPagos()[key]));
  onClick('b-upg-pagar', () => void pagarUpgrade());
  onDelivery(bought);
  // The countdown has to move without a press. Only the total, the pay button and the clock are
  // painted again, so the level buttons are not replaced under the player's finger every second.
  setInterval(() => {
    if (state.screen !== 's-shop') return;
    pintarQueima();
    semErro(() => globalThis.ZNK_GARAGEM_VIEW?.tick(ctxGaragem()));
  }, 1000);
}

/**
 * Safe to call after any change, since it reads the choice afresh. It waits while the late view is
 * coming, then hands over to that view, and builds the screen below only when there is none or its
 * render throws.
 */
export function buildShop(): void {
  if (coming()) return;
  if (globalThis.ZNK_GARAGEM_VIEW) {
    try {
      globalThis.ZNK_GARAGEM_VIEW.render(ctxGaragem());
      return;
    } catch (error) {
      // No return here: the same call goes on to the built-in screen, so the player is not left
      // with a half-drawn one. The view stays published as far as this function goes, and the next
      // call tries it again.
      console.error('garage view', error);
      semErro(() => globalThis.ZNK_GARAGEM_VIEW?.sair());
    }
  }
  const driver = driverById(state.driver);
  const car = carOf(driver);
  // Tuned by the chosen levels, paid or not, so the speed shows what the choice would give.
  const tuned = sim.applyUpgrades(car, upgEscolha());
  const stage = element('s-shop').querySelector<HTMLElement>('.stage')!;
  stage.dataset['id'] = driver.id;
  stage.style.setProperty('--c', driver.color);
  fill(
    element('shop-car'),
    h('b', { class: 'ui-tint' }, driver.name),
    ` · ${car.name} · `,
    h('b', { class: 'speed' }, `${Math.round(tuned.topSpeed * 3.6)} km/h`),
  );
  setTurntables('s-shop', [{ canvas: element<HTMLCanvasElement>('shop-turn'), driver, phase: 0.6, options: optsShop }]);
  refill(element('shop-grid'), KEYS.map(row));
  pintarQueima();
}

/**
 * Handed over as a function, so touch, rotation and scale are read when it is called, not when the
 * shop is built.
 */
const optsShop = (): ShowroomOptions =>
  isTouch() || girado()
    ? { w: 430, h: 200 }
    : { w: 760, h: 420, fit: true, k: globalThis.ZNK_UIK ?? 1, carro: 0.46, base: 0.8 };

/** One upgrade with a button for each level. The highest lit one switches itself off. */
function row(key: Key): HTMLElement {
  const { name, desc, color } = UPG_META[key];
  const { max } = sim.UPGRADE[key];
  const chosen = upgEscolha()[key];
  const paid = upgPagos()[key];
  const pip = (level: number): HTMLElement => {
    const click = (): void => {
      // With 1 paid and 3 chosen, pressing 3 gives 2 and pressing 2 gives 2. With 1 chosen,
      // pressing 1 asks for 0, and `within` lifts it back to the paid 1.
      upgEscolha()[key] = within(key, level === chosen ? level - 1 : level);
      audio.sfx.ui();
      buildShop();
    };
    const lit = level <= chosen;
    return h('button', {
      class: `${lit ? 'f' : ''} ${level <= paid ? 'pago' : ''}`,
      'aria-pressed': String(lit),
      'aria-label': `${T(name)} ${level}`,
      on: { click },
    });
  };
  // Only levels above the paid ones cost anything: 1 paid and 3 chosen make two level prices.
  const open = Math.max(0, chosen - paid) * economy.levelPrice;
  return h(
    'div',
    { class: 'up', style: { '--c': color } },
    h('b', { class: 'name' }, name),
    h('p', null, desc),
    h('div', { class: 'pips editavel' }, Array.from({ length: max }, (_, i) => pip(i + 1))),
    h(
      'small',
      null,
      `${T('LV')} ${chosen}/${max}`,
      open > 0 ? [' · ', h('b', null, economy.text(open)), ' ', economy.currency] : paid > 0 && [' · ', 'paid'],
    ),
    h('small', { class: 'each' }, `${economy.text(economy.levelPrice)}/${T('LV')}`),
  );
}

function pintarQueima(): void {
  const open = upgCustoAberto();
  element('upg-total').textContent = economy.text(open);
  const pay = element<HTMLButtonElement>('b-upg-pagar');
  pay.disabled = open <= 0 || state.queimando;
  pay.textContent = T(state.queimando ? 'BURNING…' : 'PAY UPGRADE');
  const left = upgResta();
  const clock = element('upg-prazo');
  clock.className = left > 0 && left < ENDING ? 'prazo acabando' : 'prazo';
  // A text from the purse takes the place of the countdown; with neither, the clock is empty.
  clock.textContent = economy.purse() || (left > 0 ? `${T('ACTIVE')} · ${upgRelogio(left)}` : '');
}

/** Pays for the choice. Failures end in the player's words, and the choice stays. */
async function pagarUpgrade(): Promise<void> {
  const open = upgCustoAberto();
  if (open <= 0 || state.queimando) return;
  // Set before the first await, so a second press finds it and returns. The rebuild then shows the
  // button as busy.
  state.queimando = true;
  buildShop();
  try {
    // A copy, because the level buttons still write into the choice while the purchase is under
    // way.
    await economy.buy(state.driver, { ...upgEscolha() }, open);
  } catch (error) {
    toast(messageOf(error) || T('the burn did not go through'), 'harm');
  } finally {
    // Must be cleared before the rebuild, which reads it to enable the button again.
    state.queimando = false;
    buildShop();
    // The button was off meanwhile.
    if (isFocusLost()) focusOnward();
  }
}

/** What counts now is where the next choice starts. */
function bought(what: Goods): void {
  // Other goods leave the choice alone, though each delivery plays the coin.
  if (what === 'upgrade') state.upgEscolha = null;
  audio.sfx.coin();
  if (state.screen === 's-shop') buildShop();
}

/** What the garage view needs of the shell, made anew for every call. */
function ctxGaragem(): GarageContext {
  // Plain values such as `esc` and `pagos` are taken at this call; the functions read anew
  // whenever the view asks.
  const driver = driverById(state.driver);
  return {
    S: sim,
    C: content,
    driver,
    base: carOf(driver),
    meta: UPG_META,
    esc: upgEscolha(),
    pagos: upgPagos(),
    custoAberto: upgCustoAberto,
    resta: upgResta,
    relogio: upgRelogio,
    queimando: () => state.queimando,
    loja: economy.currency === 'coins',
    porNivel: LOJA_PRECO,
    moedas: () => profile.coins,
    ranked: state.arcade,
    conectado: economy.ready,
    conectar: () => element('b-connect').click(),
    setNivel(key: Key, level: number): void {
      upgEscolha()[key] = within(key, level);
      audio.sfx.ui();
      buildShop();
    },
    // Presses the shell's own button, so the handler from setUpWorkshop runs and the two ways
    // can't drift apart.
    max: () => element('b-upg-max').click(),
    zerar: () => element('b-upg-zero').click(),
    seguir: () => element('b-shop-next').click(),
    pagar: () => void pagarUpgrade(),
  };
}
