// The buttons of the garage. One of them is lit: the purchase while there is something to buy, the way on when there is not.
import { realWager } from '../../../race/state.ts';
import { fill, h, type Child } from '../../../ui/h.ts';
import { icon } from '../../../ui/icon.ts';
import { T } from '../../../ui/translate.ts';
import { wholeTokens } from '../../../wallet/amounts.ts';
import { followWithLights } from '../../../wallet/payments/progress.ts';
import { tell } from '../../hook.ts';
import { chooseAll, type Garage } from './actions.ts';
import { abreModal } from './ask.ts';
import { NOT_RANKED, type GarageContext } from './context.ts';

interface Status {
  text: string;
  look: 'busy' | 'harm' | 'go' | '';
  confirm: string;
  ready: boolean;
}

/** What stands in the way of the purchase, if anything does. */
export function statusOf({ queimando, custoAberto, loja, moedas, conectado, ranked }: GarageContext): Status {
  const open = custoAberto();
  const confirm = 'CONFIRM BUILD';
  if (queimando()) return { text: 'PROCESSING', look: 'busy', confirm: 'PROCESSING', ready: false };
  if (open <= 0) return { text: 'NO CHANGES', look: '', confirm, ready: false };
  if (loja && open > moedas()) return { text: 'NOT ENOUGH COINS', look: 'harm', confirm, ready: false };
  if (!conectado()) return { text: 'WALLET REQUIRED', look: 'harm', confirm: 'CONNECT WALLET', ready: true };
  if (ranked) return { text: NOT_RANKED, look: 'harm', confirm, ready: true };
  return { text: 'PREVIEW READY', look: 'go', confirm, ready: true };
}

export interface Bar {
  element: HTMLElement;
  paint(ctx: GarageContext): void;
}

/** How a payment stands, wherever the player goes meanwhile. */
const lights = h('i', { class: 'ui-gaze' });
followWithLights(lights);

/** `goBack` leads to the screen before. */
export function bar(garage: Garage, goBack: () => void): Bar {
  const latest = (): GarageContext => garage.state.ctx;
  const button = (press: () => void, kind = ''): HTMLButtonElement => h('button', { class: `ui-btn ${kind}`, on: { click: press } });
  const wayOut = (go: () => void, kind?: string): HTMLButtonElement =>
    button(() => {
      tell(globalThis.ZNK_GARAGEM_HOOKS, 'onGarageExit');
      go();
    }, kind);
  const back = wayOut(goBack, 'harm');
  const max = button(() => chooseAll(garage));
  const reset = button(() => latest().zerar());
  const confirm = button(() => abreModal(latest));
  const next = wayOut(() => latest().seguir());
  const tally = h('p', { class: 'tally', role: 'status' });
  const show = (target: HTMLButtonElement, lit: string, on: boolean, ...inside: Child[]): void => {
    target.classList.toggle(lit, on);
    // What Enter presses when the keyboard is on nothing else.
    target.toggleAttribute('data-main', on);
    fill(target, inside, on && icon('seta'));
  };
  return {
    element: h('nav', null, back, max, reset, lights, tally, confirm, next),
    paint(ctx) {
      const open = ctx.custoAberto();
      const status = statusOf(ctx);
      fill(back, icon('voltar'), T('BACK'), ' ', h('kbd', null, 'ESC'));
      fill(max, icon('fogo'), T('MAX BUILD'));
      fill(reset, icon('reset'), T('RESET BUILD'));
      reset.disabled = open <= 0;
      const amount = ctx.loja
        ? [T('COST'), ' ', h('b', null, open), ` ${T('COINS')}`]
        : [T('BURN'), ' ', h('b', null, wholeTokens(open)), ' $MUZZO', globalThis.ZNK_PRECO?.entre(open)];
      fill(tally, h('span', null, amount), h('strong', { class: status.look }, T(status.text)));
      confirm.disabled = !status.ready;
      show(confirm, 'main', open > 0, T(status.confirm));
      show(next, 'go', open <= 0, T(realWager() ? 'NEXT · PICK TABLE' : 'NEXT · PICK CITY'));
    },
  };
}
