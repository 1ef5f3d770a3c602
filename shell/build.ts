// The page's first script: the build, the switches of the address, and the store build's walls.
// It stands in a file of its own, since a bundle may run shared parts before its entry.
import { fetchWords, preferred } from '../i18n/language.ts';
import { hangPainting } from '../screens/title/painting.ts';
import { parametro } from '../ui/parameter.ts';
import { local } from '../ui/store.ts';
import { BUILD, VERSION } from './version.ts';

const isOn = (name: string): boolean => parametro(name) === '1';

globalThis.ZNK_BUILD = BUILD;
globalThis.ZNK_VERSAO = VERSION;
globalThis.ZNK_CONTACTS = isOn('contacts');
globalThis.ZNK_DEBUG = isOn('debug');
globalThis.ZNK_AUTO = isOn('auto');
// An app's shell may have set it before the page ran.
globalThis.ZNK_LOJA = globalThis.ZNK_LOJA === true || isOn('loja');
if (globalThis.ZNK_LOJA) closeStoreBuild();
globalThis.ZNK_CAR360 = isOn('car360');
globalThis.ZNK_GROUNDING = isOn('grounding');
// On their way while the game itself still loads.
hangPainting();
fetchWords(preferred()).catch(() => {});
local.remove('znk2_mundo3d');

/** The game without server, wallet and token: no request leaves its own origin, and what needs them is gone. */
function closeStoreBuild(): void {
  const OFFLINE = 'offline: store build';
  globalThis.ZNK_SEM_APOSTA = true;

  const browserFetch = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const address = input instanceof Request ? input.url : String(input);
    if (leavesOrigin(address)) return Promise.reject(new TypeError(OFFLINE));
    return browserFetch(input, init);
  };
  globalThis.WebSocket = function () {
    throw new Error(OFFLINE);
  } as unknown as typeof WebSocket;

  const style = document.createElement('style');
  style.id = 'loja-css';
  style.textContent = `
    #b-rank, #b-afil, #b-patro, #b-perfil, #wallet, #wbal-chip, #b-connect, .tu-conn, #b-share, #refbox,
    #hot-buy, #hot-connect, #hot-tour, #s-pause .note { display: none !important; }`;
  document.head.append(style);
}

function leavesOrigin(address: string): boolean {
  try {
    return new URL(address, location.href).origin !== location.origin;
  } catch {
    return false; // The browser knows best what it cannot read.
  }
}
