// The garage: a car on its turntable, and what can be made of it.
import { colours } from '../../drivers/identity.ts';
import { takeDown } from '../../hang.ts';
import { tell } from '../../hook.ts';
import { fill, h } from '../../../ui/h.ts';
import { T } from '../../../ui/translate.ts';
import { wear } from '../../../ui/wear.ts';
import type { Garage } from './actions.ts';
import { buildBanner } from './banner.ts';
import { bar } from './bar.ts';
import { buildPanel, carsOf } from './build.ts';
import { restOfPhotos, step } from './camera.ts';
import { desenhar, restOfPoses, type Standing } from './car.ts';
import { cockpit } from './cockpit.ts';
import { CATEGORIAS, type GarageContext } from './context.ts';
import { medir } from './fit.ts';
import { listen } from './keys.ts';
import { cameraBar, ligar } from './orbit.ts';
import { plates } from './plates.ts';
import { haze, room } from './scene.ts';
import { leave, zerar } from './state.ts';
import viewStyles from './view.css' with { type: 'text' };
import panelStyles from './panel.css' with { type: 'text' };
import layoutStyles from './layouts.css' with { type: 'text' };

wear(viewStyles, panelStyles, layoutStyles);

/** More than these are left out: the page was away. */
const MOST_STEPS = 6;

export interface GarageView {
  element: HTMLElement;
  pintar(ctx: GarageContext): void;
  atualizaRelogio(ctx: GarageContext): void;
  sair(): void;
}

export function montar(secao: HTMLElement, first: GarageContext): GarageView {
  const background = room();
  const garage: Garage = { state: zerar(first), mark, paint: () => pintar(garage.state.ctx) };

  const canvas = h('canvas');
  const palco = h('div', { class: 'palco' }, canvas);
  const name = h('div', { class: 'name' });
  const hint = h('p', { class: 'ui-label hint' }, `${T('DRAG TO INSPECT')} · ${T('SCROLL TO ZOOM')}`);
  const [parts, build, banner] = [plates(garage), buildPanel(garage), buildBanner(garage)];
  const [cams, seat] = [cameraBar(garage), cockpit(secao, garage)];
  const buttons = bar(garage, () => secao.querySelector<HTMLElement>('[data-back]')?.click());
  const element = h(
    'div',
    { class: 'gx', 'data-no-i18n': true },
    background,
    haze(),
    palco,
    parts.leads,
    seat.canvas,
    h('header', { class: 'lab' }, h('h1', null, T('THE ZINKO GARAGE')), h('p', { class: 'ui-label' }, T('PERFORMANCE LAB'))),
    name,
    cams.element,
    hint,
    h('div', { class: 'side' }, parts.element, build.element),
    buttons.element,
    banner.element,
  );
  ligar(palco, garage);

  function mark(): void {
    const { state } = garage;
    const { sel, camera, ckOn, tocou, cala } = state;
    parts.mark(sel);
    cams.mark(state);
    seat.mark();
    element.classList.toggle('ckModo', ckOn);
    element.classList.toggle('focoModo', camera.foco);
    element.classList.toggle('cala', cala);
    hint.classList.toggle('known', tocou);
  }

  function pintar(ctx: GarageContext): void {
    if (ctx.driver.id !== garage.state.driver) {
      leave(garage.state);
      garage.state = zerar(ctx, garage.state);
    }
    const { state } = garage;
    const { driver, base, pagos } = ctx;
    const cars = carsOf(ctx);
    state.ctx = ctx;
    element.dataset['id'] = driver.id;
    for (const [property, colour] of Object.entries(colours(driver.id))) element.style.setProperty(property, colour);
    fill(name, h('p', { class: 'ui-tint' }, driver.name), h('h2', { class: 'ui-name' }, base.name), h('p', { class: 'ui-label' }, T(base.klass)));
    parts.paint(ctx, cars.now);
    build.paint(ctx, cars, state.modoPrev);
    buttons.paint(ctx);
    mark();
    measure();
    const before = state.pagosAntes ?? pagos;
    state.pagosAntes = { ...pagos };
    banner.concluir(CATEGORIAS.filter(({ id }) => pagos[id] > before[id]));
  }

  function measure(): void {
    medir({ element, palco, room: background, build: build.element });
    garage.state.sujo = true;
  }

  let standing: Standing | null = null;
  let last = performance.now();
  /** Camera steps that are due, sixty a second on every screen. */
  let due = 0;
  function laco(now: number): void {
    if (!element.isConnected) return;
    raf = requestAnimationFrame(laco);
    due = Math.min(MOST_STEPS, due + 0.06 * (now - last));
    last = now;
    if (!secao.classList.contains('on')) return;
    const { state } = garage;
    const rest = state.sheet ? restOfPhotos : (yaw: number): number => restOfPoses(state.ctx.base.id, yaw);
    for (; due >= 0.5; due--) if (step(state.camera, rest)) state.sujo = true;
    if (!state.sujo) return;
    state.sujo = false;
    standing = desenhar({ canvas, palco, room: background }, state) ?? standing;
    const hung = !element.classList.contains('junto');
    parts.tie(hung ? standing : null, palco.offsetLeft + canvas.offsetLeft, palco.offsetTop + canvas.offsetTop);
  }

  secao.classList.add('gxon');
  secao.prepend(element);
  const deafen = listen(secao, garage);
  const observer = globalThis.ResizeObserver && new ResizeObserver(measure);
  observer?.observe(element);
  tell(globalThis.ZNK_GARAGEM_HOOKS, 'onGarageEnter', first.driver.id);
  let raf = requestAnimationFrame(laco);

  return {
    element,
    pintar,
    atualizaRelogio(ctx) {
      garage.state.ctx = ctx;
      build.atualizaRelogio(ctx);
    },
    sair() {
      deafen();
      seat.stop();
      observer?.disconnect();
      banner.stop();
      cancelAnimationFrame(raf);
      element.remove();
      takeDown(background);
      leave(garage.state);
      secao.classList.remove('gxon');
    },
  };
}
