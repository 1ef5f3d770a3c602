// Tells that there is a newer build, and brings it: by loading the page anew, or as the app that carries the page.
import { dialog } from '../ui/dialog.ts';
import { h } from '../ui/h.ts';
import { settings } from '../ui/settings.ts';
import { T } from '../ui/translate.ts';
import { wear } from '../ui/wear.ts';
import styles from './update-dialog.css' with { type: 'text' };
import { newest, platform, reload, type BuildRecord } from './updater.ts';

wear(styles);

/** Milliseconds. */
const SECOND = 1000;
const ANDROID_REST = 4000;
const COUNTDOWN = 4;

const WORDS = {
  web: ['A new version is ready. The game will reload in a few seconds.', 'UPDATE NOW'],
  desktop: ['A new version is required to keep playing. Install it now; the game reopens by itself.', 'INSTALL UPDATE'],
  android: ['A new version is required to keep playing. Download and install the new app.', 'DOWNLOAD UPDATE'],
} as const;

/** There is no way to close it. */
export function open(record: BuildRecord): void {
  const [text, label] = WORDS[platform];
  const message = h('p', { class: 'said', role: 'status' });
  const say = (words: string, kind = ''): void => {
    message.textContent = words;
    message.dataset['kind'] = kind;
  };
  const fill = h('i');
  const bar = h('div', { class: 'meter', hidden: true }, fill);
  const update = (): void => {
    button.disabled = true;
    if (platform === 'web') reload();
    else if (platform === 'desktop') void install(button, bar, fill, say);
    else download(button, record);
  };
  const button = h('button', { class: 'ui-btn main', on: { click: update } }, T(label));
  const version = record.appVersion ? `v${String(record.appVersion)} · ` : '';
  const { box, body, open: openDialog } = dialog({ id: 'upd', title: T('UPDATE REQUIRED'), dismissable: false });
  box.setAttribute('role', 'alertdialog');
  box.dataset['noI18n'] = '';
  body.append(h('p', null, T(text)), h('small', null, `${version}build ${String(newest(record))}`), bar, button, message);
  openDialog();
  if (platform === 'web') countDown(COUNTDOWN, say, update);
}

function countDown(seconds: number, say: (words: string) => void, end: () => void): void {
  if (seconds === 0) return end();
  say(`${T('Reloading in')} ${seconds}…`);
  setTimeout(countDown, SECOND, seconds - 1, say, end);
}

async function install(button: HTMLButtonElement, bar: HTMLElement, fill: HTMLElement, say: (words: string, kind?: string) => void): Promise<void> {
  const app = globalThis.ZNK_NATIVE!;
  bar.hidden = false;
  say(T('Downloading the update…'));
  app.aoProgressoAtualizacao?.((share) => (fill.style.width = `${Math.round(share * 100)}%`));
  const result = await Promise.resolve(app.instalarAtualizacao!()).catch(() => null);
  if (result?.ok === true) return say(T('Installer opened. Finish it and the game starts again.'), 'go');
  button.disabled = false;
  say(T('Could not download the update. Check your connection and try again.'), 'harm');
}

/** Whoever could change the record on its way must not send players anywhere but to a safe address. */
function download(button: HTMLButtonElement, { apk }: BuildRecord): void {
  const address = [apk, settings.androidApp].find((one) => typeof one === 'string' && /^https:\/\//i.test(one));
  if (address) location.assign(address as string);
  setTimeout(() => (button.disabled = false), ANDROID_REST);
}
