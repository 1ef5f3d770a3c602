// The advertiser's wallet: its session tells who holds the boards, its connection signs the payment.
import { curto } from '../../ui/format.ts';
import { element } from '../../ui/page.ts';
import { say, T } from '../../ui/translate.ts';
import { adaptadorDesktop } from '../../wallet/adapters/desktop.ts';
import { onWalletChange, resumeWallet, wallet } from '../../wallet/connection.ts';
import { garantirSessao } from '../../wallet/server.ts';
import { sessao } from '../../wallet/sessao.ts';
import { erro } from './api.ts';
import { atualizar, paints } from './state.ts';

/** So often, and so many ms apart, the desktop app is asked whether the sign-in in the browser is done. */
const LOOKS = 91;
const PAUSE = 2000;

/** The desktop app signs in and pays in the system's browser. */
const bridge = globalThis.zinkoWallet?.signTransaction ? globalThis.zinkoWallet : null;

const signedIn: (() => void)[] = [];
/** Runs whenever there is a session anew. */
export const onSignIn = (listener: () => void): void => void signedIn.push(listener);

function arrive(): boolean {
  for (const listener of signedIn) listener();
  atualizar();
  return true;
}

/** Whether there is a session. Without one a wallet is picked and signs in; false when the advertiser gave up. */
export async function exigirSessao(): Promise<boolean> {
  if (sessao.tem()) return true;
  if (bridge) return signInByDesktop();
  await connect();
  if (!wallet.address) return false;
  await garantirSessao();
  return arrive();
}

async function connect(): Promise<void> {
  if (!wallet.address) await (await import('../../wallet/connect/connect.ts')).connectFlow({ signs: true });
}

/** Has the wallet ready that holds the boards; false when none was picked. Its connection may be of another account. */
export async function requireHolder(holder: string): Promise<boolean> {
  if (!(await exigirSessao())) return false;
  if (!bridge) await connect();
  if (!wallet.address) return false;
  if (wallet.address === holder && sessao.carteira() === holder) return true;
  throw new Error(say('These boards are held for {0}. Switch your wallet to that account.', curto(holder)));
}

async function adoptDesktop(): Promise<boolean> {
  if (!bridge || !(await sessao.adotarDesktop())) return false;
  wallet.address = sessao.carteira();
  wallet.provider = adaptadorDesktop(bridge.signTransaction!, 'Approve the payment in the browser window that just opened.');
  return arrive();
}

async function signInByDesktop(): Promise<boolean> {
  if (await adoptDesktop()) return true;
  await bridge!.connect?.();
  for (let look = 0; look < LOOKS; look++) {
    if (await adoptDesktop()) return true;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  return false;
}

/** Whoever comes from the game in the same tab is signed in already. */
export async function setUpAccount(): Promise<void> {
  const button = element('b-wallet');
  paints(() => {
    const holder = sessao.carteira();
    button.textContent = holder ? curto(holder) : T('Connect wallet');
    button.classList.toggle('main', !holder);
  });
  button.addEventListener('click', () => void exigirSessao().catch(erro));
  onWalletChange(atualizar);
  if (bridge) return void (await adoptDesktop());
  resumeWallet();
  if (!sessao.tem()) return;
  arrive();
  await sessao.conferir();
  atualizar();
}
