// What sponsors have paid for on the boards. A race never waits for it: it takes what is known when it loads, and keeps it.
import { parametro } from '../../ui/parameter.ts';
import { solana } from '../../wallet/solana-config.ts';

export interface SponsorArt {
  /** Address of the picture; null when a preview brings none. */
  arte: string | null;
  px: unknown;
  /** End of the paid days, ms; 0 for none. */
  ate: number;
  /** The board that an advertiser has come to see. */
  previa?: boolean;
}

interface Manifest {
  versao?: number;
  /** By track, then by the board's number. */
  pistas: Record<string, Record<string, { arte?: string; px?: unknown; ate?: number } | null>>;
}

/** Milliseconds. */
const VALIDADE_MS = 60_000;
const PATIENCE = 6000;

const estado = { em: 0, dados: null as Manifest | null, voando: null as Promise<Manifest> | null };

function carregar(forcar = false): Promise<Manifest> {
  const { dados, em } = estado;
  if (!forcar && dados && Date.now() - em < VALIDADE_MS) return Promise.resolve(dados);
  if (!solana.SERVER) return Promise.resolve({ versao: 0, pistas: {} });
  return (estado.voando ??= ask().finally(() => (estado.voando = null)));
}

/** Failures are silent: the last answer stays, and the boards show the game's own brands. */
async function ask(): Promise<Manifest> {
  const from = { credentials: 'omit', signal: AbortSignal.timeout(PATIENCE) } as const;
  const answer = fetch(`${solana.SERVER}/api/patrocinio/manifesto`, from).then((reply) => (reply.ok ? reply.json() : null));
  const found = (await answer.catch(() => null)) as Manifest | null;
  estado.dados = found?.pistas ? found : (estado.dados ?? { versao: 0, pistas: {} });
  estado.em = Date.now();
  return estado.dados;
}

/** The art on a track's boards, by their number; null where there is none. */
function para(track: string): Record<string, SponsorArt> | null {
  const { dados, em } = estado;
  if (!dados || Date.now() - em > VALIDADE_MS) void carregar();
  const booked: Record<string, SponsorArt> = {};
  for (const [board, entry] of Object.entries(dados?.pistas[track] ?? {})) {
    const { arte, px = null, ate = 0 } = entry ?? {};
    const address = arte ? artAddress(solana.SERVER + arte) : null;
    if (address && (!ate || ate > Date.now())) booked[board] = { arte: address, px, ate };
  }
  if (previa?.pista === track) booked[previa.indice] = { arte: previa.arte, px: null, ate: 0, previa: true };
  return Object.keys(booked).length > 0 ? booked : null;
}

/** A link may bring only pictures that the server keeps as sponsors' art. */
function artAddress(address: string | null): string | null {
  try {
    const [{ origin, pathname, href }, home] = [new URL(address ?? ''), new URL(`${solana.SERVER}/api/patrocinio/arte/`)];
    return origin === home.origin && pathname.startsWith(home.pathname) ? href : null;
  } catch {
    return null; // One of them is no address.
  }
}

/** "los-angeles-07" in the page's address: an advertiser comes to see that board. */
function readPreview(): { pista: string; indice: string; arte: string | null } | null {
  const [, pista, number] = /^(.+)-(\d+)$/.exec(parametro('patro') ?? '') ?? [];
  return pista && number ? { pista, indice: String(Number(number)), arte: artAddress(parametro('arte')) } : null;
}
const previa = readPreview();

export const patrocinio = { carregar, para, previa, estado };
export type SponsorClient = typeof patrocinio;

if (globalThis.document?.readyState === 'complete') void carregar();
else globalThis.addEventListener?.('load', () => void carregar());
