// The garage view, for whoever has a garage to show.
import { T } from '../../ui/translate.ts';
import { CAMS } from './view/camera.ts';
import { CATEGORIAS, garagemHooks, type GarageContext } from './view/context.ts';
import { montar, type GarageView } from './view/view.ts';

let view: GarageView | null = null;
/** A text as the view was built with it: in another language it is built anew. */
let spoken = '';
const speaks = (): string => T('PERFORMANCE LAB');

function render(ctx: GarageContext): void {
  const section = document.getElementById('s-shop');
  if (!section) return;
  if (!view?.element.isConnected || spoken !== speaks()) {
    sair();
    spoken = speaks();
    view = montar(section, ctx);
  }
  view.pintar(ctx);
}

/** Once a second. */
function tick(ctx: GarageContext): void {
  if (view?.element.isConnected && view.element.closest('.on')) view.atualizaRelogio(ctx);
}

function sair(): void {
  view?.sair();
  view = null;
}

globalThis.ZNK_GARAGEM_HOOKS ??= garagemHooks;

export const garagem = { render, tick, sair, CAMS, CATEGORIAS };
export type Garage = typeof garagem;
