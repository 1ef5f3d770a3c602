// Track edges: everything that runs parallel to a track. The guard-rails are also the walls of the race.
import { edgeFrame, type Centreline, type EdgeConfig, type Side } from './edges/frame.ts';
import type { EdgeLine } from './edges/finish.ts';
import { suavizaMascara, trechosMascara, type Mask, type MaskRun } from './edges/masks.ts';
import { linha, type RailOptions } from './edges/rails.ts';
import { faixa, pneus, sTrecho, zebras, type Offset } from './edges/strips.ts';

export type { Centreline, EdgeLine, Mask, MaskRun, Offset, RailOptions, Side };
export type { KerbBlock, TyreStack } from './edges/strips.ts';
/**
 * Taken from what `criar` returns, so a member added there appears here by itself.
 */
export type TrackEdges = ReturnType<typeof criar>;

/**
 * Works out the frame of one track once and binds it into every operation below, so callers never
 * pass it and can't mix the frames of two tracks.
 */
function criar(track: Centreline, cfg: EdgeConfig) {
  const frame = edgeFrame(track, cfg);
  const { n, P, Pc, T, wrap, trecho, dists, tLongeEm } = frame;
  return {
    P, Pc, T, wrap, trecho, dists, tLongeEm,
    linha: (lado: Side, U: number, op?: RailOptions) => linha(frame, lado, U, op),
    faixa: (s0: number, s1: number, ua: Offset, ub: Offset, passo?: number) => faixa(frame, s0, s1, ua, ub, passo),
    sTrecho: (run: MaskRun) => sTrecho(frame, run),
    zebras: (zOn: Record<Side, Mask>, uIn: number, uOut: number, BL: number, cores: readonly string[]) =>
      zebras(frame, zOn, uIn, uOut, BL, cores),
    pneus: (linhas: readonly EdgeLine[], mascara: Mask, esp: number, recuo: number) =>
      pneus(frame, linhas, mascara, esp, recuo),
    // The mask functions need only the frame's `n`, which isn't handed out itself.
    trechosMascara: (on: Mask) => trechosMascara(on, n),
    suavizaMascara: (a: Mask, buraco: number, minimo: number) => suavizaMascara(a, n, buraco, minimo),
  };
}

/**
 * These two mask functions are the unbound ones, usable without a track: the caller supplies `n`.
 * In `suavizaMascara` it comes second, before `buraco` and `minimo`, so calls to the bound and
 * unbound forms can't be swapped.
 */
export const bordas = { criar, trechosMascara, suavizaMascara };

export type EdgeGeometry = typeof bordas;
