// The gate before the first race, where the server asks for an account of another site. If it cannot tell, the gate is open.
import { request } from '../../ui/request.ts';
import { solana } from '../../wallet/solana-config.ts';
import { onLeadElsewhere, storedLead, storeLead, type Lead } from '../boards/lead.ts';

export interface SignupProvider {
  id: string;
  nome: string;
}

/** Milliseconds: nobody waits longer for a race because of a silent server. */
const PATIENCE = 4000;

const estado = {
  /** The server has answered, or will not. */
  carregado: false,
  servidorFora: false,
  gate: false,
  providers: [] as SignupProvider[],
  consentText: '',
  consentVersion: '',
  lead: storedLead() as Partial<Lead> | null,
};
export type SignupState = typeof estado;

const dialog = () => import('./signup-dialog.ts');
/** Runs when the player is through. */
let next: (() => void) | null = null;

let config: Promise<void> | undefined;

async function pegarConfig(): Promise<void> {
  try {
    if (!solana.SERVER) throw new Error('no server');
    const mine = estado.lead ? `?eu=${encodeURIComponent(estado.lead.leadId!)}` : '';
    const reply = await request(`${solana.SERVER}/api/leads/providers${mine}`, { timeout: PATIENCE });
    if (reply['conhecido'] === false) signup.sair();
    const text = (value: unknown): string => (typeof value === 'string' ? value : '');
    const providers = Array.isArray(reply['providers']) ? (reply['providers'] as SignupProvider[]) : [];
    estado.gate = Boolean(reply['gate']);
    estado.providers = providers.map(({ id, nome }) => ({ id: text(id), nome: text(nome) }));
    estado.consentText = text(reply['consentText']);
    estado.consentVersion = text(reply['consentVersion']);
  } catch {
    estado.servidorFora = true;
  }
  estado.carregado = true;
}

/** What the player has let go of, once. */
function passOn(): void {
  const then = next;
  next = null;
  then?.();
}

export const signup = {
  /** Lets the player through to `then`, after a sign-up where one is wanted. */
  exigir(then: () => void): void {
    if (signup.liberado()) then();
    else if (estado.carregado) signup.abrir(then);
    else void (config ??= pegarConfig()).then(() => signup.exigir(then));
  },
  abrir(then?: () => void): void {
    next = then ?? null;
    // Without its dialog nobody could get past the gate.
    dialog().then(({ abrir }) => abrir(estado, passOn), passOn);
  },
  fechar: (): void => void dialog().then(({ fechar }) => fechar()),
  liberado: (): boolean =>
    estado.carregado && (estado.servidorFora || !estado.gate || estado.providers.length === 0 || estado.lead !== null),
  estado: (): SignupState => estado,
  lead: () => estado.lead,
  sair(): void {
    estado.lead = null;
    storeLead(null);
    globalThis.ZNK_RANKING?.definirLead('');
  },
};
export type SignUp = typeof signup;

export function setUpSignup(): void {
  config = pegarConfig();
  // The server's last page of a sign-up tells how it went.
  addEventListener('message', ({ origin, data }: MessageEvent<unknown>) => {
    if (!solana.SERVER || origin !== new URL(solana.SERVER, location.href).origin || !Object(data).tipo) return;
    void dialog().then(({ hear }) => hear(data, estado, passOn));
  });
  // That page may have had no window to tell. Then this one is its way back, or another window has come back.
  if (location.hash) void dialog().then(({ comeBack }) => comeBack(estado, passOn));
  onLeadElsewhere((lead) => {
    if (!estado.lead) void dialog().then(({ takeOver }) => takeOver(lead, estado, passOn));
  });
}
