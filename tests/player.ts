// Players with real keys, who ask a server as pages do.
import { createHash, randomBytes } from 'node:crypto';
import {
  address,
  createKeyPairSignerFromPrivateKeyBytes,
  createSignableMessage,
  getBase58Decoder,
  getBase64EncodedWireTransaction,
  getSignatureFromTransaction,
  type Instruction,
  type KeyPairSigner,
} from '@solana/kit';
import { claimVehicle, type quoteUpgrade } from '../protocol/burns.ts';
import { addressOf, readReply, type Call, type Reply, type Sent } from '../protocol/call.ts';
import { createProfile } from '../protocol/profile.ts';
import type { RankedRace } from '../protocol/ranked.ts';
import { askPhrase, openSignIn, takeToken, verifyPhrase } from '../protocol/session.ts';
import { stakeMeta, takeSeat, type chargeSeat } from '../protocol/tables.ts';
import { gameToken, instructionsOf, transactionFrom, type Payment } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { Refusal } from '../server/refusal.ts';
import { RULES_VERSION } from '../sim/header.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { scriptedRace } from '../tools/scripted-race.ts';

export class Player {
  readonly signer: KeyPairSigner;
  token = '';

  constructor(signer: KeyPairSigner) {
    this.signer = signer;
  }

  /** With test tokens, and signed in. */
  static async join(api: Api): Promise<Player> {
    const player = new Player(await createKeyPairSignerFromPrivateKeyBytes(randomBytes(32)));
    await api.game.chain!.answer({ method: 'requestAirdrop', params: [player.wallet, 0] });
    await player.signIn(api);
    return player;
  }

  /** With a profile and the car that its first ranked races take. */
  static async race(api: Api, nick: string): Promise<Player> {
    const player = await Player.join(api);
    await player.ask(api, createProfile, { nick, pais: 'BR' });
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    return player;
  }

  get wallet(): string {
    return this.signer.address;
  }

  async signIn(api: Api): Promise<void> {
    const codeVerifier = randomBytes(48).toString('base64url');
    const codeChallenge = createHash('sha256').update(codeVerifier).digest('base64url');
    const { requestId } = await this.ask(api, openSignIn, { state: randomBytes(24).toString('base64url'), codeChallenge });
    const { message } = await this.ask(api, askPhrase, { requestId, publicKey: this.wallet });
    const signature = await this.sign(message);
    const { callbackUrl } = await this.ask(api, verifyPhrase, { requestId, publicKey: this.wallet, message, signature });
    const { code, state } = Object.fromEntries(new URL(callbackUrl).searchParams);
    this.token = (await this.ask(api, takeToken, { requestId, code: code!, state: state!, codeVerifier })).sessionToken;
  }

  async sign(text: string): Promise<string> {
    const [signatures] = await this.signer.signMessages([createSignableMessage(text)]);
    return getBase58Decoder().decode(signatures![this.signer.address]!);
  }

  /** As the page asks: the reply is checked, a refusal thrown. */
  async ask<Of extends Call>(api: Api, call: Of, sent: Sent<Of>): Promise<Reply<Of>> {
    const { path, body } = addressOf(call, (call as Call) === takeSeat ? { regras: RULES_VERSION, ...Object(sent) } : sent);
    const headers = { 'content-type': 'application/json', ...(this.token && { authorization: `Bearer ${this.token}` }) };
    const request = { method: call.method, headers, ...(body && { body: JSON.stringify(body) }) };
    const response = await api.fetch(new Request(`http://game.test${path}`, request));
    const reply = (await response.json()) as { error?: { code: string; message: string } & string; detail?: string; message?: string };
    if (response.ok) return readReply(call, reply);
    const { error, detail, message } = reply;
    throw new Refusal((error?.code ?? error) as never, error?.message ?? detail ?? message!);
  }

  /** What the quote asks for, or what a cheat makes of it. */
  burn(api: Api, quote: Reply<typeof quoteUpgrade>, cheat: Partial<Payment> = {}): Promise<string> {
    const { rawAmount: amount, memo, mint } = quote;
    return this.pay(api, { token: gameToken(mint), from: this.signer, amount, memo, ...cheat });
  }

  /** What a seat at a table asks for. */
  entry({ game }: Api, charge: Reply<typeof chargeSeat>): Payment {
    const { vault, rawAmount: amount } = charge;
    return { token: game.chain!.token, from: this.signer, to: address(vault), amount, memo: JSON.stringify(stakeMeta(charge)) };
  }

  async pay(api: Api, payment: Payment): Promise<string> {
    return this.send(api, await instructionsOf(payment));
  }

  async send(api: Api, instructions: Instruction[], skipPreflight = false): Promise<string> {
    const { rpc } = api.game.chain!;
    const { blockhash } = (await rpc.getLatestBlockhash().send()).value;
    const transaction = await transactionFrom(this.signer, instructions, blockhash);
    await rpc.sendTransaction(getBase64EncodedWireTransaction(transaction), { encoding: 'base64', skipPreflight }).send();
    return getSignatureFromTransaction(transaction);
  }
}

/** Races an issued race as a page does, up to the player's flag. */
export function drive({ race: issued }: RankedRace): { log: RaceLog; place: number } {
  const { race, hero, recorder, pressKeys } = scriptedRace(issued);
  race.beforeTick.unshift(pressKeys);
  while (!hero.finished) race.tick();
  return { log: recorder.stop().toLog(), place: hero.pos };
}
