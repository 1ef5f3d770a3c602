// Reminds of a bonus that nobody has claimed: a button on every menu, and the share card that opens by itself.
import { bonusGuardado, bonusLimpar, type PendingShareBonus } from '../../race/share-bonus.ts';
import { state } from '../../race/state.ts';
import { fill, h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { remembered } from '../../wallet/connect/remembered.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { sessao } from '../../wallet/sessao.ts';
import { abrirCartao, cartaoAberto, fecharCartao } from './overlay.ts';

/** Milliseconds between two looks. */
const PAUSE = 1200;

/** The screen that was told last: none of them is told of the first. */
let told = '';
let button: HTMLButtonElement | null = null;
/** Races whose bonus the server was asked about. */
const checked = new Set<string>();

export function remind(): void {
  atualizar();
  setInterval(atualizar, PAUSE);
}

export function resgateTela(screen = ''): void {
  told = screen;
  atualizar();
}

const racing = (): boolean => document.body.classList.contains('racing');

function atualizar(): void {
  // Whatever race comes on, the card makes way for it and comes back afterwards.
  if (racing() && cartaoAberto()) fecharCartao();
  const screen = racing() ? '' : told || state.screen;
  const bonus = screen ? bonusGuardado() : null;
  if (bonus) autoAbrir(bonus, screen);
  // The results have a button of their own.
  const wanted = bonus && screen !== 's-results';
  if (button) button.hidden = !wanted;
  if (!wanted) return;
  if (!button) {
    button = h('button', { id: 'znk-resgate', class: 'ui-btn go', 'data-no-i18n': true, on: { click: abrir } });
    document.body.append(button);
  }
  const label = `${T('CLAIM')} +${bonus.qtdMuzzo} $MUZZO`;
  if (!button.textContent.endsWith(label)) fill(button, icon('trofeu'), h('span', { class: 'ui-sign' }, '🏆 '), label);
  void conferir(bonus);
}

function autoAbrir(bonus: PendingShareBonus, screen: string): void {
  if (bonus.dispensado || state.running || globalThis.ZNK_INTRO?.ativa()) return;
  // Whose page it is shows once its wallet is back.
  if (!playerAddress() && remembered()) return;
  // Nobody is interrupted in a dialog, least of all in a payment.
  if (document.querySelector('.ui-veil.on')) return;
  const share = document.getElementById('b-share');
  // From there it has the last frame and the winner's face.
  if (screen === 's-results' && share && state.bonusPendente?.raceId === bonus.raceId) share.click();
  else abrir();
}

function abrir(): void {
  const bonus = bonusGuardado();
  if (!bonus) return atualizar();
  const { raceId, shareCode, qtdMuzzo, pista = '', sub = '', vencedor = '', premio = '', meuNome = '', minhaPos = null } = bonus;
  void abrirCartao({
    titulo: 'WINNER', cor: '#39FF88', vencedor, pista, sub, premio, meuNome, minhaPos, bonus: { raceId, shareCode, qtdMuzzo },
  });
}

/** Once for each race, since it may have been claimed on another device. */
async function conferir({ raceId }: PendingShareBonus): Promise<void> {
  const account = globalThis.ZNK_PERFIL;
  const asking = sessao.carteira();
  if (checked.has(raceId) || !account || !asking || asking !== playerAddress()) return;
  checked.add(raceId);
  try {
    const { compartilhado, estado, shareCode } = await account.bonusDe(raceId);
    if (!compartilhado && estado !== 'nenhum' && shareCode) return;
    bonusLimpar(raceId);
    // Whoever is claiming it right now still wants to read the answer.
    if (!document.querySelector('#znk-share .claim :disabled')) fecharCartao(raceId);
    atualizar();
  } catch {
    checked.delete(raceId);
  }
}
