// The end of a solo race: what it changes for the player, and the results.
import { audio } from '../audio/audio.ts';
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { messageOf, semErro } from '../ui/attempt.ts';
import { fill, h } from '../ui/h.ts';
import { toast } from '../ui/toast.ts';
import { T } from '../ui/translate.ts';
import { fmtRaw, pot } from '../wallet/amounts.ts';
import { guardarQuadroFinal } from './identity.ts';
import type { RankedRace, RankedResult, ShareBonus } from './neighbours.ts';
import { element } from '../ui/page.ts';
import { championshipPoints, computePay } from './pay.ts';
import { liberadas, profile, save, trackDef } from './profile.ts';
import { takeRaceOff } from './take-off.ts';
import { sendRanked } from './ranked-send.ts';
import { displayName, resultData } from '../screens/results/results-data.ts';
import { show } from '../screens/screens.ts';
import { paintResults } from '../screens/results/results.ts';
import { chosenMode, state } from './state.ts';
import { LOJA_ITEM } from './upgrades.ts';
import { activeWager, refreshWallet } from '../wallet/connection.ts';

/** Milliseconds from the ranking's answer to the word about its bonus. */
const BONUS_DELAY = 1800;

/** Whatever fails in here, the player gets the results and the controls back. */
export function finishRace(): void {
  try {
    finishRaceCore();
  } catch (error) {
    console.error('finishRace', error);
    semErro(takeRaceOff);
    semErro(() => show('s-results'));
  }
}

function finishRaceCore(): void {
  const { race, hero, ranked, recorder } = state;
  guardarQuadroFinal();
  takeRaceOff();
  if (!race || !hero) throw new Error('no race to finish');
  state.ranked = null;
  state.bonusPendente = null;

  const def = trackDef(state.stage);
  const place = hero.pos;
  openNextCity(place);
  const pay = computePay(hero, def);
  semErro(() => globalThis.ZNK_INTRO?.registrar(state.stage, { place, lap: hero.bestLap, pts: pay.total }));
  const coins = globalThis.ZNK_LOJA ? hero.muzzoPicked * LOJA_ITEM : 0;
  countRace(race, hero, pay.total, coins);

  // A ranked race has no entry, whatever mode was chosen before it.
  const mode = chosenMode();
  const free = mode.entry === 0 || ranked !== null;
  const prize = free || !mode.payout || place > mode.payout.length ? 0 : pot(mode, mode.field).splits[place - 1]!;
  semErro(() => (place === 1 ? audio.sfx.win() : place <= 3 ? audio.sfx.coin() : audio.sfx.lose()));
  state.vencedorNome = displayName(race.order[0]!);

  if (ranked) semErro(() => upload(ranked, race, def, place, recorder));
  const premio = prize > 0 ? fmtRaw(prize) : '';
  const data = resultData({ race, hero, def, pay, treino: free && !ranked, premio, lojaGanho: coins });
  semErro(() => paintResults(data));
  fill(element('res-note'), free || prize > 0 ? null : T('No prize this time. Your $MUZZO stays on the table.'));
  if (prize > 0) void settle(prize, race);
  semErro(() => globalThis.ZNK_RESULTADO?.montar(data));
  show('s-results');
}

/** A win opens the next city of the season. */
function openNextCity(place: number): void {
  const here = content.SEASON.indexOf(state.stage);
  const next = here < 0 ? undefined : content.SEASON[here + 1];
  const open = liberadas();
  if (state.mesa || !next || open.includes(next)) return;
  const { name } = trackDef(next);
  if (place === 1) {
    open.push(next);
    toast(`${T('UNLOCKED')}: ${name}`, 'go');
  } else {
    toast(`${T('Finish 1st to unlock')} ${name}`);
  }
}

function countRace(race: Race, hero: Vehicle, points: number, coins: number): void {
  profile.races += 1;
  if (hero.pos === 1) profile.wins += 1;
  profile.rankPts += points;
  profile.earned += points;
  profile.takedowns += hero.takedowns;
  profile.coins += coins;
  race.order.forEach(({ id }, index) => {
    profile.champ[id] = (profile.champ[id] ?? 0) + championshipPoints(index + 1, race.cars.length);
  });
  save();
}

/** Pays the prize and says how. Another race may be on the page when the answer comes. */
async function settle(prize: number, race: Race): Promise<void> {
  const raceRef = state.ficha?.ref ?? null;
  const note = await activeWager()
    .settle({ prize, raceRef })
    .then(
      ({ pending, mock }) => {
        void refreshWallet();
        if (pending) {
          return [
            T('Prize of '),
            h('b', null, `${fmtRaw(pending)} $MUZZO`),
            T(' is recorded as a pending claim. '),
            T('Payouts go live when the result-signing server does — a browser cannot pay itself out of the treasury.'),
          ];
        }
        return [mock ? T('Practice credits paid out locally.') : T('Paid on chain.')];
      },
      (error: unknown) => [`${T('Settlement error:')} ${messageOf(error)}`],
    );
  if (state.race === race) fill(element('res-note'), note);
}

/** Sends the log; what the answer brings belongs to this race, whatever runs by then. */
function upload(ranked: RankedRace, race: Race, def: TrackDef, minhaPos: number, recorder: typeof state.recorder): void {
  const ranking = globalThis.ZNK_RANKING;
  if (!ranking || !recorder) return;
  const about = { pista: def.name, sub: def.subtitle, vencedor: state.vencedorNome, minhaPos };
  sendRanked(ranking, ranked.raceId, recorder.toLog(), (result) => {
    toast(result.contabilizada ? `RANKING: +${result.pontos} PTS (P${result.place})` : `RANKING: ${T('race under review')}`, 'go');
    const bonus = shareBonus(ranked.raceId, result);
    if (!bonus) return;
    semErro(() => globalThis.ZNK_SHARE?.bonusGuardar({ ...bonus, ...about }));
    if (state.race === race) {
      state.bonusPendente = bonus;
      semErro(() => globalThis.ZNK_RES_BONUS?.(bonus.qtdMuzzo));
    }
    setTimeout(() => toast(`🏆 ${T('Share to claim')} +${bonus.qtdMuzzo} $MUZZO`, 'you'), BONUS_DELAY);
  });
}

function shareBonus(raceId: string, { bonusMuzzoRaw, shareCode }: RankedResult): ShareBonus | null {
  if (!bonusMuzzoRaw || bonusMuzzoRaw === '0' || !shareCode) return null;
  return { raceId, shareCode, qtdMuzzo: wholeTokens(bonusMuzzoRaw) };
}

/** Base units in whole tokens, grouped; what is no number stays as it came. */
function wholeTokens(raw: string): string {
  return /^\d+$/.test(raw) ? (BigInt(raw) / 1_000_000n).toLocaleString('en-US') : raw;
}
