// The garage: a car on its turntable, and what can be made of it.
import { colours } from '../../drivers/identity.ts';
import { takeDown } from '../../hang.ts';
import { tell } from '../../hook.ts';
import type { CarConfig } from '../../../sim/cars.ts';
import { imageSettled } from '../../../render/images.ts';
import { fill, h } from '../../../ui/h.ts';
import { isShortcut, onKeys, watchKeys } from '../../../ui/keys.ts';
import { inTurn, type Turn } from '../../../ui/load-order.ts';
import { T } from '../../../ui/translate.ts';
import { wear } from '../../../ui/wear.ts';
import { abreModal } from './ask.ts';
import { bar } from './bar.ts';
import { buildPanel } from './build.ts';
import { alternaFoco, irPara, newCamera, restOfPhotos, step, zoomBy, type Camera } from './camera.ts';
import { desenhar, restOfPoses, type Standing } from './car.ts';
import { cockpit } from './cockpit.ts';
import { CATEGORIAS, type GarageContext, type Key } from './context.ts';
import { medir } from './fit.ts';
import { cameraBar, ligar } from './orbit.ts';
import { frontOf, photosOf, type PhotoSheet } from './photos.ts';
import { plates } from './plates.ts';
import { haze, room } from './scene.ts';
import viewStyles from './view.css' with { type: 'text' };
import panelStyles from './panel.css' with { type: 'text' };
import layoutStyles from './layouts.css' with { type: 'text' };

wear(viewStyles, panelStyles, layoutStyles);

/** Milliseconds for which a finished build is celebrated. */
const CELEBRATED = 2200;
const SUCESSO: Record<Key, string> = {
  engine: 'ENGINE CALIBRATION COMPLETE',
  tires: 'GRIP CALIBRATION COMPLETE',
  armor: 'CHASSIS REINFORCEMENT COMPLETE',
  nitro: 'BOOST SYSTEM CALIBRATED',
};

export interface GarageView {
  element: HTMLElement;
  pintar(ctx: GarageContext): void;
  atualizaRelogio(ctx: GarageContext): void;
  sair(): void;
}

export function montar(secao: HTMLElement, first: GarageContext): GarageView {
  let ctx = first;
  let camera: Camera = newCamera(false);
  let sheet: PhotoSheet | null = null;
  let driver = '';
  let sel: Key = 'engine';
  let modoPrev = true;
  let frontal = false;
  let pagosAntes: GarageContext['pagos'] | null = null;
  let sujo = true;
  let standing: Standing | null = null;
  let timer = 0;

  const background = room();
  const canvas = h('canvas');
  const palco = h('div', { class: 'palco' }, canvas);
  const name = h('div', { class: 'name' });
  const hint = h('p', { class: 'ui-label hint' }, `${T('DRAG TO INSPECT')} · ${T('SCROLL TO ZOOM')}`);
  const banner = h('div', { class: 'banner', role: 'status' });

  const local = (): void => pintar(ctx);
  const select = (key: Key): void => {
    sel = key;
    tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradeSelect', key);
    go(CATEGORIAS.find(({ id }) => id === key)!.cam);
    local();
  };
  const parts = plates(first, {
    level(key, level) {
      const chosen = level === ctx.esc[key] ? level - 1 : level;
      modoPrev = true;
      ctx.setNivel(key, chosen);
      tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradePreview', { chave: key, nivel: Math.max(ctx.pagos[key], chosen) });
    },
    select,
    enter(key) {
      sel = key;
      parts.mark(sel);
    },
  });
  const build = buildPanel((on) => {
    modoPrev = on;
    local();
  });
  const leave = (then: () => void) => (): void => {
    tell(globalThis.ZNK_GARAGEM_HOOKS, 'onGarageExit');
    then();
  };
  const buttons = bar({
    back: leave(() => secao.querySelector<HTMLElement>('[data-back]')?.click()),
    max() {
      modoPrev = true;
      ctx.max();
    },
    reset: () => ctx.zerar(),
    confirm: () => abreModal(() => ctx),
    next: leave(() => ctx.seguir()),
  });

  const seat = cockpit(secao, () => ctx.base.id);
  const sitDown = (on: boolean): void => {
    seat.show(on);
    element.classList.toggle('ckModo', seat.on);
    mark();
  };
  const mark = (): void => cams.mark(camera, seat.on);
  const touched = (): void => void hint.classList.add('known');
  const go = (preset: string): void => {
    frontal = preset === 'frente' && sheet === null;
    irPara(camera, preset);
    mark();
    loadPhotos('s-shop');
    sujo = true;
  };
  const focus = (): void => {
    alternaFoco(camera);
    element.classList.toggle('focoModo', camera.foco);
    mark();
    sujo = true;
  };
  /** From the seat there is no camera to move. */
  const outside = (move: () => void): void => {
    touched();
    if (seat.on) sitDown(false);
    move();
  };
  const cams = cameraBar(
    (preset) => outside(() => go(preset)),
    () => {
      touched();
      sitDown(!seat.on);
    },
    () => outside(focus),
  );
  ligar(palco, {
    camera: () => camera,
    turned() {
      camera.cam = null;
      frontal = false;
      mark();
      tell(globalThis.ZNK_GARAGEM_HOOKS, 'onCarRotate', camera.yawAlvo);
    },
    touched() {
      touched();
      loadPhotos('s-shop');
    },
    front: () => go('frente'),
  });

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
    banner,
  );

  const load = (turn: Turn, url: string): void => void inTurn(turn, () => imageSettled(url).then(() => void (sujo = true)));
  let hurried = false;
  /** All of them are wanted as soon as the player turns the car; until then others may go first. */
  const loadPhotos = (turn: Turn): void => {
    if (!sheet || hurried) return;
    hurried = turn !== 'rest';
    for (const { url } of sheet.photos) load(turn, url);
    if (sheet.between) load(turn, sheet.between.url);
  };

  const welcome = (): void => {
    driver = ctx.driver.id;
    sheet = photosOf(driver);
    camera = newCamera(sheet !== null);
    element.classList.remove('focoModo');
    pagosAntes = null;
    sel = 'engine';
    frontal = sheet === null;
    mark();
    hurried = false;
    load('s-shop', frontOf(driver));
    loadPhotos('rest');
  };

  const pintar = (next: GarageContext): void => {
    ctx = next;
    if (ctx.driver.id !== driver) welcome();
    element.dataset['id'] = driver;
    for (const [property, colour] of Object.entries(colours(driver))) element.style.setProperty(property, colour);
    const { S, base, pagos, esc } = ctx;
    const tuned = (levels: Partial<typeof esc>): CarConfig => S.applyUpgrades(base, levels);
    const full = Object.fromEntries(CATEGORIAS.map(({ id }) => [id, S.UPGRADE[id].max]));
    const cars = { base, now: tuned(pagos), wanted: tuned(esc), full: tuned(full) };
    fill(name, h('p', null, ctx.driver.name), h('h2', { class: 'ui-name' }, base.name), h('p', { class: 'ui-label' }, T(base.klass)));
    parts.paint(ctx, cars.now);
    parts.mark(sel);
    build.paint(ctx, cars, modoPrev);
    buttons.paint(ctx);
    measure();
    const done = pagosAntes ? CATEGORIAS.flatMap(({ id }) => (pagos[id] > pagosAntes![id] ? id : [])) : [];
    pagosAntes = { ...pagos };
    if (done.length > 0) concluir(done);
    sujo = true;
  };

  const concluir = (done: Key[]): void => {
    tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradeComplete', done);
    const category = CATEGORIAS.find(({ id }) => id === done[0])!;
    sel = category.id;
    parts.mark(sel);
    go(category.cam);
    element.classList.add('cala');
    const more = done.length > 1 ? ` +${done.length - 1}` : '';
    fill(banner, h('div', null, h('b', null, T(SUCESSO[sel])), h('span', null, T(category.sub) + more)));
    clearTimeout(timer);
    timer = window.setTimeout(() => {
      element.classList.remove('cala');
      fill(banner);
      go('frente');
    }, CELEBRATED);
  };

  const measure = (): void => {
    medir({ element, palco, room: background, build: build.element });
    sujo = true;
  };

  const laco = (): void => {
    if (!element.isConnected) return;
    raf = requestAnimationFrame(laco);
    if (!secao.classList.contains('on')) return;
    const rest = sheet ? restOfPhotos : (yaw: number): number => restOfPoses(ctx.base.id, yaw);
    if (!step(camera, rest) && !sujo) return;
    sujo = false;
    standing = desenhar({ canvas, palco, room: background }, { ctx, camera, sheet, frontal }) ?? standing;
    const hung = !element.classList.contains('junto');
    parts.tie(hung ? standing : null, palco.offsetLeft + canvas.offsetLeft, palco.offsetTop + canvas.offsetTop);
  };

  const KEYS: Record<string, () => void> = {
    a: () => turn(-0.22),
    arrowleft: () => turn(-0.22),
    d: () => turn(0.22),
    arrowright: () => turn(0.22),
    w: () => zoomBy(camera, 1.1),
    s: () => zoomBy(camera, 0.9),
    q: () => trocaCat(-1),
    e: () => trocaCat(1),
  };
  const turn = (by: number): void => {
    camera.yawAlvo += by;
    camera.cam = null;
    mark();
    touched();
    loadPhotos('s-shop');
  };
  const trocaCat = (by: -1 | 1): void => {
    const at = CATEGORIAS.findIndex(({ id }) => id === sel);
    select(CATEGORIAS.at((at + by) % CATEGORIAS.length)!.id);
  };
  const tecla = (event: KeyboardEvent): boolean => {
    if (!secao.classList.contains('on') || isShortcut(event)) return false;
    const key = event.key.toLowerCase();
    if (key === 'escape' && camera.foco) focus();
    else if (KEYS[key]) KEYS[key]();
    else return false;
    event.preventDefault();
    return true;
  };
  const stopKeys = onKeys('screen', tecla);
  focusKey = () => {
    if (secao.classList.contains('on')) focus();
  };

  secao.classList.add('gxon');
  secao.prepend(element);
  const observer = globalThis.ResizeObserver && new ResizeObserver(measure);
  observer?.observe(element);
  tell(globalThis.ZNK_GARAGEM_HOOKS, 'onGarageEnter', ctx.driver.id);
  let raf = requestAnimationFrame(laco);

  return {
    element,
    pintar,
    atualizaRelogio(next) {
      ctx = next;
      build.atualizaRelogio(ctx);
    },
    sair() {
      stopKeys();
      seat.stop();
      focusKey = null;
      observer?.disconnect();
      clearTimeout(timer);
      cancelAnimationFrame(raf);
      element.remove();
      // Photos that wait for their turn still hold on to all of this.
      takeDown(background);
      secao.classList.remove('gxon');
    },
  };
}

/** F also fills the screen, and whoever does that keeps the key: the garage only hears of it. */
let focusKey: (() => void) | null = null;
watchKeys({
  pressed(event) {
    if (event.code === 'KeyF' && !event.repeat && !isShortcut(event)) focusKey?.();
  },
});
