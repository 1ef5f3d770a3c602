// The instruments over the race. They read the race and write nothing into it.
import { lazyImage } from '../../render/images.ts';
import { orderOnShow } from '../../render/order-on-show.ts';
import { looksAhead } from '../../render/views/views.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { ageMessages } from '../events/announcer.ts';
import { ordIdioma } from '../pay.ts';
import { state } from '../state.ts';
import { fmtTime } from '../../ui/format.ts';
import { updateGauge } from './gauge.ts';
import { hurtLight, hurtOpacity, onScreen } from './hurt.ts';
import { forgetMapSize, setUpMinimap } from './minimap.ts';
import { setUpStandings } from './standings.ts';
import { followCountdown, newStart, setUpStartLights } from './start-lights.ts';
import { forgetHud, hudCls, hudLarg, hudNo, hudNodes, hudStyle, hudTxt, pips } from './writer.ts';
import './hud.css';

/** Shares of full health at which the meter turns red and amber. */
const LOW = 0.22;
const MID = 0.5;

export function setUpHud(): void {
  setUpMinimap();
  setUpStandings();
  setUpStartLights();
}

/** Makes the next frame write everything anew, and tells the start lights which race they open. */
export function resetHud(banner: string, laps: number): void {
  forgetHud();
  forgetMapSize();
  newStart(banner, laps);
}

/** `dt` is the time since the last picture, in seconds. */
export function drawHud(dt: number): void {
  const { race, hero } = state;
  if (!race || !hero) return;
  followCountdown(race, state.intro);
  ageMessages(dt);
  drawPlace(race, hero);
  updateGauge(hero, dt);
  drawMeters(hero);
  drawLock(hero);
  drawHurt(hero);
  drawWeapons(hero);
}

function drawPlace(race: Race, hero: Vehicle): void {
  const place = orderOnShow(race).indexOf(hero) + 1;
  const ordinal = ordIdioma(place);
  hudNodes('hpos', `${place}${ordinal}`, () => [place, h('small', null, ordinal)]);
  hudTxt('hlap', `${T('LAP')} ${Math.min(race.laps, Math.max(1, hero.lap + 1))}/${race.laps}`);
  // At the flag the clock stops and the place comes to the middle of the screen.
  hudTxt('htime', fmtTime(hero.finished ? hero.finishTime : race.time));
  hudCls('hud-tl', hero.finished ? 'home' : '');
}

function drawMeters(hero: Vehicle): void {
  const health = hero.hp / hero.hpMax;
  hudLarg('harmor', health);
  hudCls('harmor-w', `meter armor${health <= LOW ? ' low' : health <= MID ? ' mid' : ''}`);
  hudLarg('hshell', hero.armor / hero.armorMax);
  hudLarg('hnitro', hero.boost);
}

function drawLock({ lockOn, lockProgress }: Vehicle): void {
  const locked = lockOn !== null && lockProgress >= 1;
  hudCls('lockbox', locked ? 'locked' : lockOn ? 'locking' : '');
  hudLarg('lockfill', lockProgress);
  hudTxt('lockstate', locked ? T('LOCKED · {name}').replace('{name}', () => lockOn.name) : T(lockOn ? 'LOCKING' : 'NO TARGET'));
}

/** A red light on the side from which the last hit came. Other views look ahead from the car. */
function drawHurt(hero: Vehicle): void {
  const hurt = hero.lastHitTime > 0;
  const bearing = looksAhead() ? hero.lastHitYaw - hero.yaw : onScreen(hero.lastHitYaw);
  if (hurt) {
    hudStyle('hurt', 'background', hurtLight(bearing));
    hudStyle('hurt', 'opacity', hurtOpacity(hero.lastHitTime));
  }
  hudCls('hurt', hurt ? 'on' : '');
}

function drawWeapons(hero: Vehicle): void {
  drawIcon('ico-ammo', 'ammo');
  drawIcon('ico-drop', 'drop');
  pips('hammo', hero.ammo, hero.cfg.ammoMax);
  pips('hdrop', hero.drops, hero.cfg.dropMax, 'd');
}

/** The picture that the item wears on the road, once it is there: on a dead line it would stand broken. */
function drawIcon(id: string, kind: string): void {
  const icon = hudNo(id);
  if (!(icon instanceof HTMLImageElement) || icon.hasAttribute('src')) return;
  const address = globalThis.ZNK_ICONES?.url(kind);
  if (address && lazyImage(address)) icon.src = address;
}
