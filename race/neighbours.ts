// Other subsystems as the shell uses them. Each may be missing: look it up at the moment of use, `ZNK_PERFIL?.nick()`.
import type { RaceHeader } from '../sim/header.ts';
import type { RaceLog } from '../sim/recorder.ts';
import type { AudioEngine } from '../audio/audio.ts';

export interface SignUp {
  exigir(next: () => void): void;
}

export type ModeChoice = 'treino' | 'arcade' | 'real';

export interface ModePicker {
  abrir(chosen: (choice: ModeChoice) => void): void;
}

export interface ModePickerHooks {
  onModeSelect(choice: ModeChoice): void;
}

export interface PlayerProfile {
  nick: string;
  /** Country code. */
  pais?: string;
  foto?: string;
}

export interface Account {
  abrir(tab: 'ranking' | 'afiliados' | 'perfil'): void;
  nick(): string | null;
  perfil(): PlayerProfile | null;
}

export interface RankedRace {
  raceId: string;
  race: Pick<RaceHeader, 'track' | 'seed' | 'driver' | 'field' | 'laps' | 'upgrades'>;
}

export interface RankedResult {
  contabilizada?: boolean;
  pontos?: number;
  place?: number;
  /** Base units as a decimal text. */
  bonusMuzzoRaw?: string;
  shareCode?: string;
}

export interface Ranking {
  abrir(): void;
  emitir(track: string, driver: string, field: number): Promise<RankedRace>;
  enviar(raceId: string, log: RaceLog): Promise<RankedResult>;
}

export interface ShareBonus {
  raceId: string;
  shareCode: string;
  /** Whole tokens, grouped for reading. */
  qtdMuzzo: string;
}

export interface ShareCardData {
  titulo: string;
  cor: string;
  vencedor: string;
  pista: string;
  sub: string;
  premio: string;
  minhaPos: number | null;
  meuNome: string;
  rosto: HTMLCanvasElement;
  quadro: HTMLCanvasElement;
  bonus: ShareBonus | null;
}

export interface Share {
  abrirCartao(card: ShareCardData): void;
  bonusGuardar(bonus: ShareBonus & { pista: string; sub: string; vencedor: string; minhaPos: number | null }): void;
}

export interface Referral {
  capture(): void;
  forMemo(payer: string | null): string | null;
  markUsed(signature: string | null): void;
}

/** An open table mode, as the server lists it. */
export interface TableModeInfo {
  modo: string;
  esperando?: number;
  capacidade?: number;
}

export interface TableDialog {
  abrir(request: { modo: TableModeInfo; piloto: string }): void;
}

export interface RaiseRound {
  /** The highest stake, as a multiple of the entry. */
  TETO_MULT: number;
  abrir(request: {
    /** Whole tokens, as is the value handed back. */
    base: number;
    euId: string;
    pilotos: { id: string; nome: string }[];
    audio: AudioEngine;
    aoFechar: (value: number) => void;
  }): void;
}

export interface Price {
  /** " (≈ 12 USDT)" after an amount in base units; empty while the price is unknown. */
  entre(raw: number): string;
}

export interface GarageView {
  render(context: object): void;
  tick(context: object): void;
  sair(): void;
}

export interface Vehicles {
  marcar(required: boolean): void;
  exigir(driver: string, next: () => void): void;
}

export interface PerformanceMeter {
  /** One frame, by its timestamp in ms. */
  quadro(now: number): void;
}

/** The shell of the desktop app. */
export interface DesktopShell {
  toggleFullscreen?(): void;
  onFullscreen?(changed: (full: boolean) => void): void;
}
