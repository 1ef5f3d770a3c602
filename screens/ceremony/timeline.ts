// When what happens after the flag. The panels come in by their styles; here is what needs a clock.
import { semErro } from '../../ui/attempt.ts';
import type { RankPanel } from './rank-panel.ts';

/** Milliseconds from the staging. */
const STAGES: readonly [at: number, evento: string][] = [
  [0, 'fundo'],
  [200, 'campeao'],
  [600, 'podio'],
  [800, 'jogador'],
  [1000, 'recompensas'],
  [2200, 'botoes'],
  [2600, 'rank'],
];
const POINTS = 1200;
const RISE = 2550;

/** Runs to its end by itself, whatever becomes of the panels. */
export function runShow({ reached, start, rise }: RankPanel, points: number): void {
  for (const [at, evento] of STAGES) setTimeout(() => tell(evento), at);
  setTimeout(() => {
    start();
    tell('rp-tick', points || null);
  }, POINTS);
  if (reached === null) return;
  setTimeout(() => {
    rise();
    tell('rank-up', reached);
  }, RISE);
}

/** For whoever wants to sound or light along. */
function tell(evento: string, extra: string | number | null = null): void {
  semErro(() => dispatchEvent(new CustomEvent('znk-resultado', { detail: { evento, extra } })));
}
