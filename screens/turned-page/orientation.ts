// Lays the page on its side by software where the phone would not.
import { local } from '../../ui/store.ts';
import { element, girado, isTouch } from '../../ui/page.ts';
import { coverRace } from '../../race/pause.ts';
import { renderer } from '../../race/picture.ts';
import { TURNED } from './lie-down.ts';
import './orientation.css';
import './upright.css';

/** "1": the player races upright and is not asked again. */
const UPRIGHT = 'znk2_jogar_deitado';
/** Milliseconds until the window's size is settled: after the phone was turned, and after a race asked for landscape. */
const AFTER_TURN = 250;
const AFTER_START = 500;

export interface TurnedPage {
  /** Turns the page or turns it back; the choice is stored unless `guardar` is false. */
  ligar(ligado: boolean, guardar?: boolean): void;
  ligado(): boolean;
}

export function setUpOrientation(): void {
  const { classList } = document.body;
  classList.toggle('jogar-deitado', local.get(UPRIGHT) === '1');
  if (local.get(TURNED) === '1') classList.add('app-deitado');
  addEventListener('resize', ajustarGiro);
  addEventListener('orientationchange', () => setTimeout(ajustarGiro, AFTER_TURN));
  globalThis.atualizarGiro = atualizarGiro;
  atualizarGiro();
  ajustarGiro();

  const notice = element('rotate');
  // Its style decides when it stands.
  new ResizeObserver(([shown]) => coverRace(shown!.contentRect.height > 0)).observe(notice);
  notice.querySelector('.assim')!.addEventListener('click', () => {
    classList.add('jogar-deitado');
    local.set(UPRIGHT, '1');
    renderer.resize();
  });
  notice.querySelector('.girar')!.addEventListener('click', () => ligarModoApp(true));
  // A window that lies on its side needs no turn, whoever chose it, on any device.
  addEventListener('resize', () => {
    if (appDeitado() && innerWidth > innerHeight) ligarModoApp(false, false);
  });
  globalThis.ZNK_MODO_APP = { ligar: ligarModoApp, ligado: appDeitado };
}

/** The preference: the page should be drawn turned. */
const appDeitado = (): boolean => document.body.classList.contains('app-deitado');

/** Makes the page follow the preference. */
export function atualizarGiro(): void {
  if (girado() === appDeitado()) return;
  document.body.classList.toggle('girado', appDeitado());
  globalThis.fitSplashNow?.();
  renderer.resize();
}

function ligarModoApp(ligado: boolean, guardar?: boolean): void {
  document.body.classList.toggle('app-deitado', ligado);
  if (guardar !== false) local.set(TURNED, ligado ? '1' : '0');
  atualizarGiro();
}

/** Turns an upright phone's page, and turns it back; never stored, since nobody chose it. */
export function ajustarGiro(): void {
  if (!isTouch() || local.get(TURNED) === '0') return;
  const upright = innerHeight > innerWidth;
  if (upright !== appDeitado()) ligarModoApp(upright, false);
}

/** Looks once the system has answered the race's wish for landscape. */
export function garantirDeitado(): void {
  if (isTouch()) setTimeout(ajustarGiro, AFTER_START);
}
