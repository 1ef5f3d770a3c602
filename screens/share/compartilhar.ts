// Sharing: links, the ways to post them, the card of a race, and the bonus for posting it.
import { bonusDispensar, bonusGuardado, bonusGuardar, bonusLimpar } from '../../race/share-bonus.ts';
import { copyText } from '../../ui/clipboard.ts';
import { desenhar } from '../../ui/qr.ts';
import { wear } from '../../ui/wear.ts';
import { CELULAR } from '../../wallet/connect/device.ts';
import { playerLink, ref } from '../account/ref.ts';
import { botoesHtml, ligar, NAV_CARTEIRA } from './buttons.ts';
import { cartao, qr as drawCode } from './card.ts';
import { abrirCartao, cartaoAberto, fecharCartao } from './overlay.ts';
import styles from './share.css' with { type: 'text' };
import { curto, textoIndicacao } from './texts.ts';

wear(styles);

export { remind, resgateTela } from './reminder.ts';

export const qr = { desenhar };
export type QrCodes = typeof qr;

export const compartilhar = {
  JOGO: ref.JOGO,
  CELULAR,
  NAV_CARTEIRA,
  link: playerLink,
  curto,
  qr: drawCode,
  copiar: copyText,
  botoesHtml,
  ligar,
  textoIndicacao,
  cartao,
  abrirCartao,
  cartaoAberto,
  fecharCartao,
  bonusGuardar,
  bonusGuardado,
  bonusLimpar,
  bonusDispensar,
};
export type Share = typeof compartilhar;
