// The question before a player burns tokens for another nickname.
import type { Dialog } from '../../ui/dialog.ts';
import { h } from '../../ui/h.ts';
import { ask } from '../../ui/question.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import { onWalletChange, wallet } from '../../wallet/connection.ts';
import { ico } from '../boards/icons.ts';

let question: Dialog | null = null;
/** The wallet that would pay. */
let payer: string | null = null;

export function askToBurn(nick: string, price: bigint, agreed: () => void): void {
  if (question?.isOpen) return question.open();
  payer = wallet.address;
  const worth = globalThis.ZNK_PRECO?.entre(Number(price)) ?? '';
  question = ask({
    id: 'pf-burn',
    title: `${T('Burn 1,000,000 $MUZZO forever to change your nickname to')} ${nick}${worth}?`,
    body: [
      h('p', { class: 'ui-sum' }, h('b', { class: 'ui-num' }, wholeTokens(price)), ' $MUZZO'),
      h('p', null, T('Once burned, nobody can bring it back. Your wins and stats stay with you.')),
    ],
    no: T('CANCEL'),
    yes: [ico('fogo'), T('BURN 1M')],
    agreed,
  });
}

onWalletChange(() => {
  if (wallet.address !== payer) question?.close();
});
