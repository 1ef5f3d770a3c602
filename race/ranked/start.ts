// A ranked race begins: the server issues it before the page leaves its screen, so a refusal is heard in time. What it is from
// then on stands in `kinds/ranked.ts`.
import { messageOf } from '../../ui/attempt.ts';
import { element } from '../../ui/page.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { trackDef } from '../profile.ts';
import { counted, garantirCidadeLiberada, startRace } from '../start.ts';
import { state } from '../state.ts';

/** Cars that a ranked race is asked for with; the server says how many come. */
const FIELD = 4;

/** Two presses would have two races issued. */
let asking = false;

/** The points go to a nickname: without one there is no ranked race. */
export function correrArcade(): void {
  if (globalThis.ZNK_PERFIL?.nick()) return void correrPeloRanking();
  toast(T('Create your driver profile first'));
  globalThis.ZNK_PERFIL?.abrir('perfil');
}

export async function correrPeloRanking(): Promise<void> {
  const ranking = globalThis.ZNK_RANKING;
  if (!ranking || asking) return;
  asking = true;
  const button = element('b-to-stake');
  button.setAttribute('aria-busy', 'true');
  garantirCidadeLiberada();
  const { screen, stage, driver } = state;
  try {
    const { ranked } = await counted();
    const issued = await ranking.emitir(trackDef(stage).id, driver, FIELD);
    // Whoever went elsewhere meanwhile is not pulled into a race.
    if (state.screen === screen) startRace(ranked(issued), issued.race);
  } catch (error) {
    toast(T(messageOf(error)), 'harm');
  } finally {
    asking = false;
    button.removeAttribute('aria-busy');
  }
}
