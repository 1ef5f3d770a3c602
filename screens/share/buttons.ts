// The row of ways to share: image, system sheet, six networks, link.
import { copyText } from '../../ui/clipboard.ts';
import { download } from '../../ui/download.ts';
import { h } from '../../ui/h.ts';
import { svg } from '../../ui/svg.ts';
import { T } from '../../ui/translate.ts';
import { CELULAR, temInjetada, USER_AGENT } from '../../wallet/connect/device.ts';
import { REDES, type Network } from './networks.ts';

/** Whoever has something to share says what, at the moment of the press. */
export interface ShareOptions {
  texto: () => string;
  link: () => string;
  /** A PNG to go with it. */
  imagem?: () => Promise<Blob | null>;
}

const TITLE = 'Zinko Virez Oviv';
const FILE = 'zinko-virez-oviv.png';
/** Milliseconds for which a button says what it did. */
const TOLD = 1600;

/** A new window would replace the game in here. */
export const NAV_CARTEIRA = /Phantom|Solflare|Backpack/i.test(USER_AGENT) || (CELULAR && temInjetada());

const SIGNS = {
  baixar: 'M11 3h2v9.2l3.3-3.3 1.4 1.4L12 16l-5.7-5.7 1.4-1.4L11 12.2ZM4 18h16v2H4Z',
  mais: 'M12 2l5 5-1.4 1.4L13 5.8V15h-2V5.8L8.4 8.4 7 7ZM5 10h3v2H6v8h12v-8h-2v-2h4v12H4V10Z',
  link: 'M10.6 13.4a4 4 0 0 1 0-5.7l3-3a4 4 0 0 1 5.7 5.7l-1.7 1.7-1.4-1.4 1.7-1.7a2 2 0 0 0-2.9-2.9l-3 3a2 2 0 0 0 0 2.9Zm2.8-2.8a4 4 0 0 1 0 5.7l-3 3a4 4 0 0 1-5.7-5.7l1.7-1.7 1.4 1.4-1.7 1.7a2 2 0 0 0 2.9 2.9l3-3a2 2 0 0 0 0-2.9Z',
};

const sign = (d: string): SVGElement =>
  svg('svg', { viewBox: '0 0 24 24', 'aria-hidden': 'true' }, svg('path', { d, 'fill-rule': 'evenodd' }));

const button = (way: string, drawn: string, label: string, kind = '', color?: string): HTMLElement =>
  h('button', { type: 'button', class: `ui-btn small ${kind}`, 'data-way': way, style: color ? { '--net': color } : {} }, sign(drawn), h('span', null, label));

/** Markup of the row, with "baixar" and "mais" before it as asked. */
export function botoesHtml(extras: readonly string[] = []): string {
  const before: Record<string, () => HTMLElement | false> = {
    baixar: () => button('baixar', SIGNS.baixar, T('DOWNLOAD IMAGE'), 'main'),
    mais: () => 'share' in navigator && button('mais', SIGNS.mais, T('SHARE')),
  };
  return h(
    'div',
    { class: 'znk-ways', 'data-no-i18n': true },
    extras.map((extra) => before[extra]?.()),
    REDES.map(({ id, label, color, sign: drawn }) => button(id, drawn, label, 'net', color)),
    button('copiar', SIGNS.link, T('COPY LINK')),
  ).outerHTML;
}

const wired = new WeakSet<Element>();

/** Each row once, and for good: a panel that is filled anew has a new row, with a text and a link of its own. */
export function ligar(host: HTMLElement, options: ShareOptions): void {
  for (const row of host.querySelectorAll<HTMLElement>('.znk-ways')) {
    if (wired.has(row)) continue;
    wired.add(row);
    row.addEventListener('click', ({ target }) => {
      const pressed = (target as Element).closest<HTMLElement>('[data-way]');
      if (pressed) share(pressed, options);
    });
  }
}

function share(pressed: HTMLElement, { texto, link, imagem }: ShareOptions): void {
  const [text, url] = [texto(), link()];
  const copy = (copied: string, told: string): void => void copyText(copied).then((done) => done && marcar(pressed, told));
  const way = pressed.dataset['way'];
  if (way === 'copiar') return copy(url, 'COPIED');
  if (way === 'baixar') return void imagem?.().then((picture) => download(picture, FILE));
  if (way === 'mais') return void folha(text, url, imagem);

  const network = REDES.find(({ id }) => id === way)!;
  if (network.copia) copy(`${text} ${url}`, 'COPIED — PASTE IT');
  // An address carries no file: the picture waits on the clipboard.
  else if (!CELULAR && imagem) void copyImage(imagem).then((done) => done && marcar(pressed, 'IMAGE COPIED — PASTE IT (Ctrl+V)'));
  void abrirRede(network, text, url);
}

/** Within the press: the clipboard takes the promise at once and the picture when it comes. */
async function copyImage(imagem: () => Promise<Blob | null>): Promise<boolean> {
  try {
    const picture = imagem().then((blob) => blob ?? Promise.reject(new Error('no picture')));
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
    return true;
  } catch {
    return false;
  }
}

const timers = new WeakMap<Element, ReturnType<typeof setTimeout>>();

/** The button says what it did, then what it does. Its own label keeps its place meanwhile, so that no other button moves. */
function marcar(pressed: HTMLElement, told: string): void {
  const words = pressed.querySelector('span')!;
  const label = (pressed.dataset['label'] ??= words.textContent);
  words.textContent = T(told);
  pressed.classList.add('ok');
  clearTimeout(timers.get(pressed));
  const back = (): void => {
    words.textContent = label;
    pressed.classList.remove('ok');
  };
  timers.set(pressed, setTimeout(back, TOLD));
}

/** A phone's own sheet opens the network over the game, which stays alive behind it. */
async function abrirRede(network: Network, text: string, link: string): Promise<void> {
  const address = network.address(text, link);
  const open = (): unknown => window.open(address, '_blank', 'noopener,noreferrer');
  if (!CELULAR || !('share' in navigator)) return void open();
  try {
    await navigator.share({ text: `${text} ${link}` });
  } catch (error) {
    if ((error as Error).name === 'AbortError') return;
    if (NAV_CARTEIRA) location.href = address;
    else open();
  }
}

async function folha(text: string, url: string, imagem?: ShareOptions['imagem']): Promise<void> {
  const picture = await imagem?.().catch(() => null);
  const sheet: ShareData = { title: TITLE, text, url };
  const files = picture && globalThis.File ? [new File([picture], FILE, { type: 'image/png' })] : [];
  if (files.length > 0 && navigator.canShare?.({ files })) sheet.files = files;
  await navigator.share?.(sheet).catch(() => {});
}
