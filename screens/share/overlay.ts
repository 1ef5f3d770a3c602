// The share card on show, with the ways to post it. With a bonus to claim it stays until the player closes it.
import { bonusDispensar, bonusGuardar } from '../../race/share-bonus.ts';
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { playerLink } from '../account/ref.ts';
import { botoesHtml, ligar } from './buttons.ts';
import { cartao, type ShareCardData } from './card.ts';
import { claimForm } from './claim.ts';
import { textoCorrida } from './texts.ts';

const HINT =
  'Download the image and attach it to your post. Everyone who creates a profile through your link and completes a $MUZZO race earns you 10,000 $MUZZO.';
const NO_IMAGE = 'The image could not be generated here, but your link still works.';

interface Shown {
  data: ShareCardData;
  /** Of its bonus. */
  raceId: string | null;
  locked: boolean;
  claim: HTMLElement | null;
}

let frame: Dialog | null = null;
/** The card on show, or the last one. */
let shown: Shown | null = null;
/** The last painting counts: a card takes its time. */
let paints = 0;

globalThis.ZNK_I18N?.aoTrocar(() => {
  if (shown && cartaoAberto()) void paint(shown);
});

export const cartaoAberto = (): boolean => frame?.isOpen ?? false;

/** With a race it closes only that race's card. */
export function fecharCartao(raceId?: string): void {
  if (raceId && raceId !== shown?.raceId) return;
  lock(false);
  frame?.close();
}

function lock(locked: boolean): void {
  if (shown) shown.locked = locked;
  frame?.box.parentElement!.classList.toggle('travado', locked);
}

/** Whoever closes the card by its button will not see it open by itself again. */
function dismiss(): void {
  if (shown?.locked && shown.raceId) bonusDispensar(shown.raceId);
  fecharCartao();
}

function build(): Dialog {
  const close = h('button', { type: 'button', class: 'ui-btn small harm', on: { click: dismiss } });
  const title = [h('span', null), close];
  const built = dialog({ id: 'znk-share', title, dismissable: () => !shown?.locked });
  built.box.dataset['noI18n'] = '';
  return built;
}

/** Resolves when the card has its final contents, whatever fails. */
export async function abrirCartao(data: ShareCardData): Promise<void> {
  const { bonus, pista, sub, vencedor, premio, minhaPos, meuNome } = data;
  if (bonus) bonusGuardar({ ...bonus, pista, sub, vencedor, premio, minhaPos, meuNome });
  frame ??= build();
  shown = { data, raceId: bonus?.raceId ?? null, locked: false, claim: null };
  lock(Boolean(bonus));
  fill(frame.body, h('p', { class: 'ui-empty' }, '…'));
  frame.open();
  await paint(shown);
  frame.body.scrollTop = 0;
}

/** In the language of the moment: at the start of the page its words may come later than the card. */
async function paint(mine: Shown): Promise<void> {
  const paint = ++paints;
  const { box, body } = frame!;
  const [title, close] = box.querySelectorAll('header > *');
  title!.textContent = T('SHARE YOUR RACE');
  close!.textContent = `✕ ${T('CLOSE')}`;
  box.setAttribute('aria-label', T('SHARE YOUR RACE'));

  const { data } = mine;
  const card = await cartao({ ...data, titulo: T(data.titulo) }).catch((error: unknown) => {
    console.error('cartao', error);
    return null;
  });
  if (shown !== mine || paint !== paints) return;
  const row = h('div', null);
  row.insertAdjacentHTML('beforeend', botoesHtml(card ? ['baixar', 'mais'] : []));
  let png: Promise<Blob | null> | undefined;
  const imagem = card && ((): Promise<Blob | null> => (png ??= pngOf(card)));
  ligar(row, { texto: () => textoCorrida(data), link: playerLink, ...(imagem && { imagem }) });
  const hint = playerAddress() || data.bonus ? HINT : 'connect your wallet to generate your link';
  fill(body, claimOf(mine), row, card && picture(card), h('p', { class: 'hint' }, T(card ? hint : NO_IMAGE)));
}

/** What was typed stays; a claim that is being checked or is paid stays as it is. */
function claimOf(mine: Shown): HTMLElement | null {
  const { data: { bonus }, claim } = mine;
  if (!bonus || claim?.querySelector(':disabled')) return claim;
  const made = claimForm(bonus, () => void (shown === mine && lock(false)));
  if (claim) made.querySelector('input')!.value = claim.querySelector('input')!.value;
  return (mine.claim = made);
}

/** Smaller than the PNG, which is made when somebody wants it. */
function picture(card: HTMLCanvasElement): Child {
  try {
    return h('img', { src: card.toDataURL('image/jpeg', 0.9), alt: T('SHARE YOUR RACE') });
  } catch {
    return null;
  }
}

async function pngOf(card: HTMLCanvasElement): Promise<Blob | null> {
  try {
    return await new Promise<Blob | null>((done) => card.toBlob(done, 'image/png'));
  } catch {
    return null;
  }
}
