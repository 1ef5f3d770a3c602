// Step 3: one picture for each board, framed to it, seen on it, and sent.
import { saveArt } from '../../protocol/sponsors.ts';
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { element } from '../../ui/page.ts';
import { say, T } from '../../ui/translate.ts';
import { api, wordsOf } from './api.ts';
import { CATEGORY } from './circuits.ts';
import { gabarito, KINDS, lerArquivo, reenquadrar } from './framing.ts';
import { keep, liberarGrupo, receiptOf } from './hold.ts';
import { paint } from './paint.ts';
import { abrirModal, addressOf, photoWith } from './preview.ts';
import { atualizar, avisar, nomePista, paints, passo, S, type Art, type Notice, type Order } from './state.ts';

/** What the card of an order says, beside accepted art. */
const told: Record<string, Notice | undefined> = {};

export const pronta = (): boolean => S.grupo?.pedidos.every(({ pedidoId }) => S.artes[pedidoId]?.ok) ?? false;

const pictureOf = ({ full, url }: Art): string => full ?? addressOf(url!);

export function setUpArtwork(): void {
  const zone = element('enviar-todas');
  const files = element<HTMLInputElement>('arquivo-todas');
  const give = (list: FileList | null | undefined): void => {
    const file = list?.[0];
    if (file) void paraTodas(file);
  };
  zone.addEventListener('click', () => files.click());
  zone.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    files.click();
  });
  files.addEventListener('change', () => {
    give(files.files);
    files.value = '';
  });
  for (const type of ['dragover', 'dragleave', 'drop'] as const) {
    zone.addEventListener(type, (event) => {
      event.preventDefault();
      zone.classList.toggle('over', type === 'dragover');
      if (type === 'drop') give(event.dataTransfer?.files);
    });
  }
  paints(() => {
    if (S.atual !== 3 || S.meus || !S.grupo) return;
    const { pedidos } = S.grupo;
    paint(zone, pedidos.length, () => [icon('seta'), h('b', null, T(pedidos.length > 1 ? 'One image for all boards' : 'Drop your image here')), h('span', null, T('Drop it here or click to choose: PNG, JPG or WebP.'))]);
    const what = pedidos.map(({ pedidoId }) => [pedidoId, S.artes[pedidoId]?.url, S.artes[pedidoId]?.ok, told[pedidoId]]);
    paint(element('arte-grade'), what, () => pedidos.map(card));
  });
}

function card(order: Order): HTMLElement {
  const { pedidoId, slot } = order;
  const { px, larguraM, alturaM, categoria } = slot;
  const art = S.artes[pedidoId];
  const input = h('input', { type: 'file', accept: KINDS.join(), hidden: true });
  input.addEventListener('change', () => {
    const file = input.files?.[0];
    if (file) void lerArquivo(file).then((image) => enviarArte(order, image), (error: unknown) => estadoCartao(pedidoId, wordsOf(error), 'ruim'));
    input.value = '';
  });
  const choose = (): void => input.click();
  const state: Notice = told[pedidoId] ?? (art?.ok ? { text: `${T('Artwork accepted.')} ${Math.round(art.bytes! / 1024)} KB`, kind: 'bom' } : { text: '', kind: '' });
  return h(
    'article',
    { class: `ui-panel arte ${art?.ok ? 'ok' : ''}`, 'data-pedido': pedidoId },
    h('header', null, h('h3', null, `${nomePista(slot.pista)} #${slot.indice}`), h('small', null, `${T(CATEGORY[categoria][0])} · ${px[0]}×${px[1]} px · ${larguraM}×${alturaM} m`)),
    photoWith(slot.id, art?.ok ? pictureOf(art) : ''),
    h(
      'button',
      { class: 'quadro', style: { 'aspect-ratio': `${px[0]} / ${px[1]}` }, on: { click: choose } },
      art?.ok ? h('img', { src: art.thumb ?? addressOf(art.url!), alt: T('Your artwork'), ...(!art.thumb && { crossorigin: 'anonymous' }) }) : T('Click to choose the image'),
    ),
    h(
      'footer',
      null,
      h('button', { class: 'ui-btn small', on: { click: choose } }, T('Choose image')),
      h('button', { class: 'ui-btn small bare', on: { click: () => gabarito(slot) } }, T('Template')),
      h('button', { class: 'ui-btn small bare', disabled: !art?.ok, on: { click: () => abrirModal(slot, pictureOf(art!)) } }, T('See on track')),
    ),
    h('p', { class: `estado ${state.kind}`, role: 'status' }, state.text),
    input,
  );
}

function estadoCartao(order: string, text: string, kind: Notice['kind'] = ''): void {
  told[order] = text ? { text, kind } : undefined;
  atualizar();
}

/** By order: of two pictures the later one stays. */
const sending = new Map<string, Promise<void>>();

function enviarArte(order: Order, image: HTMLImageElement): Promise<void> {
  const sent = (sending.get(order.pedidoId) ?? Promise.resolve()).then(() => send(order, image));
  sending.set(order.pedidoId, sent);
  return sent;
}

/** Never fails: the card tells what went wrong. */
async function send({ pedidoId, slot }: Order, image: HTMLImageElement): Promise<void> {
  const { grupo } = S;
  estadoCartao(pedidoId, T('Sending…'));
  try {
    const { dados, thumb } = reenquadrar(image, slot.px);
    const receipt = await api(saveArt, { pedidoId, dados });
    if (S.grupo !== grupo || !grupo) return;
    S.artes[pedidoId] = { ok: true, ...receipt, thumb, full: dados };
    grupo.pedidos.find((order) => order.pedidoId === pedidoId)!.arte = receipt;
    keep({ totalVisto: S.totalVisto, ...receiptOf(grupo), grupo });
    estadoCartao(pedidoId, '');
  } catch (error) {
    S.artes[pedidoId] = { ok: false };
    estadoCartao(pedidoId, wordsOf(error), 'ruim');
  }
}

async function paraTodas(file: File): Promise<void> {
  const { grupo } = S;
  if (!grupo) return;
  try {
    const image = await lerArquivo(file);
    const { pedidos } = grupo;
    if (pedidos.length > 1) avisar(T('Sending to all boards…'));
    for (const [index, order] of pedidos.entries()) {
      // One after the other: they share a line.
      await enviarArte(order, image);
      if (S.grupo !== grupo) return;
      if (pedidos.length > 1) avisar(say('Sent {0} of {1}…', index + 1, pedidos.length));
    }
    if (pedidos.length > 1) avisar(T('Done. Check each board below.'), 'bom');
  } catch (error) {
    avisar(wordsOf(error), 'ruim');
  }
}

export function backToBoards(): void {
  liberarGrupo();
  passo(2);
}
