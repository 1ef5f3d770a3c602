// Phantom's app on a player's phone: it opens real boxes, signs with a real key, and answers as the phone does, by opening
// the return address in a tab of its own.
import { randomBytes } from 'node:crypto';
import {
  address,
  compileTransaction,
  createKeyPairSignerFromPrivateKeyBytes,
  createSignableMessage,
  decompileTransactionMessage,
  getBase58Decoder,
  getBase58Encoder,
  getCompiledTransactionMessageDecoder,
  getTransactionDecoder,
  getTransactionEncoder,
  signTransaction,
  type Instruction,
  type KeyPairSigner,
} from '@solana/kit';
import type { BrowserContext, Page } from 'playwright-core';
import nacl from 'tweetnacl';
import { expect } from 'vitest';

const toText = (bytes: Uint8Array): string => getBase58Decoder().decode(bytes);
export const bytesOf = (text: string): Uint8Array => Uint8Array.from(getBase58Encoder().encode(text));

export interface Asked {
  method: string;
  fields: URLSearchParams;
}

/** Wallets set the price of their transactions themselves. */
const FEE: Instruction = {
  programAddress: address('ComputeBudget111111111111111111111111111111'),
  data: Uint8Array.of(2, 0x40, 0x0d, 0x03, 0),
};

export class PhantomApp {
  readonly asked: Asked[] = [];
  readonly signer: KeyPairSigner;
  keys = nacl.box.keyPair();
  session = toText(randomBytes(40));
  /** What is signed in place of what was asked. */
  instead: ((instructions: Instruction[]) => Instruction[]) | null = null;
  private taken = 0;

  constructor(signer: KeyPairSigner) {
    this.signer = signer;
  }

  static async install(): Promise<PhantomApp> {
    return new PhantomApp(await createKeyPairSignerFromPrivateKeyBytes(randomBytes(32)));
  }

  /** The links of this tab open the app. */
  serve(page: Page): void {
    page.on('request', (request) => {
      const [, method, query] = /^(?:intent:\/\/phantom\.app\/ul|phantom:\/)\/v1\/(\w+)\?([^#]*)/.exec(request.url()) ?? [];
      if (method) this.asked.push({ method, fields: new URLSearchParams(query) });
    });
  }

  /** The next request of a kind. */
  async next(method: string): Promise<Asked> {
    await expect.poll(() => this.asked.length, { timeout: 60_000 }).toBeGreaterThan(this.taken);
    const asked = this.asked[this.taken++]!;
    expect(asked.method).toBe(method);
    return asked;
  }

  /** What the player's yes adds to the return address. */
  async yes({ method, fields }: Asked): Promise<URLSearchParams> {
    const game = bytesOf(fields.get('dapp_encryption_public_key')!);
    if (method === 'connect') return this.sealed({ public_key: this.signer.address, session: this.session }, game, true);
    const opened = nacl.box.open(bytesOf(fields.get('payload')!), bytesOf(fields.get('nonce')!), game, this.keys.secretKey);
    const { session, message, transaction } = JSON.parse(new TextDecoder().decode(opened!)) as Record<string, string>;
    expect(session).toBe(this.session);
    return this.sealed(message ? { signature: await this.signText(bytesOf(message)) } : { transaction: await this.signPayment(bytesOf(transaction!)) }, game);
  }

  sealed(answer: object, game: Uint8Array, withKey = false): URLSearchParams {
    const nonce = nacl.randomBytes(24);
    const data = nacl.box(new TextEncoder().encode(JSON.stringify(answer)), nonce, game, this.keys.secretKey);
    return new URLSearchParams({
      ...(withKey && { phantom_encryption_public_key: toText(this.keys.publicKey) }),
      nonce: toText(nonce),
      data: toText(data),
    });
  }

  /** It forgets the session that the game knows. */
  renew(): void {
    this.keys = nacl.box.keyPair();
    this.session = toText(randomBytes(40));
  }

  private async signText(text: Uint8Array): Promise<string> {
    const [signatures] = await this.signer.signMessages([createSignableMessage(text)]);
    return toText(signatures![this.signer.address]!);
  }

  private async signPayment(asked: Uint8Array): Promise<string> {
    const { messageBytes } = getTransactionDecoder().decode(asked);
    const message = decompileTransactionMessage(getCompiledTransactionMessageDecoder().decode(messageBytes));
    const instructions = this.instead?.([...message.instructions]) ?? message.instructions;
    const priced = compileTransaction({ ...message, instructions: [FEE, ...instructions] } as never);
    return toText(Uint8Array.from(getTransactionEncoder().encode(await signTransaction([this.signer.keyPair], priced))));
  }

  /** Opens the return address in the phone's own browser, as the system does: the tab has no other page in its history. */
  async answer({ fields }: Asked, reply: URLSearchParams, browser: BrowserContext): Promise<Page> {
    const session = await browser.newCDPSession(browser.pages()[0]!);
    const { targetInfo } = await session.send('Target.getTargetInfo');
    const tab = browser.waitForEvent('page');
    const url = `${fields.get('redirect_link')}?${reply}`;
    await session.send('Target.createTarget', { url, browserContextId: targetInfo.browserContextId });
    return tab;
  }

  async approve(asked: Asked, browser: BrowserContext): Promise<Page> {
    return this.answer(asked, await this.yes(asked), browser);
  }
}

export const refusal = (errorCode: string, errorMessage = ''): URLSearchParams => new URLSearchParams({ errorCode, errorMessage });
