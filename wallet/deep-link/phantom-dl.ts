// The link to Phantom's app as the game finds it. The exchange itself is loaded when it is needed, and on phones at once:
// a browser opens an app only within the tap that asked for it.
import { deepLink } from '../adapters/deep-link.ts';
import { b58dec, b58enc } from '../base58.ts';
import { ANDROID } from '../connect/device.ts';
import { ativo, navegador } from './browser.ts';
import { arrumarAoAbrir, conexao, link, pendingConnect } from './connection.ts';
import { carregarNacl, requests } from './load.ts';

export const phantomLink = {
  /** It applies in this browser. */
  ativo,
  /** Always the same one. */
  adaptador: () => deepLink,
  /** This tab has a connection. */
  conectado: () => conexao() !== null,
  /** A connection was asked for before the tab was loaded anew. */
  pendente: () => pendingConnect() !== null,
  navegador,
  /** A request of this tab waits for its answer. */
  esperando: () => link.waiting !== null,
  carregar: carregarNacl,
  _b58enc: b58enc,
  _b58dec: b58dec,
};
export type PhantomLink = typeof phantomLink;

if (ANDROID) {
  arrumarAoAbrir(ativo());
  setTimeout(() => {
    if (ativo()) void Promise.all([carregarNacl(), requests()]).catch(() => {});
  });
}
