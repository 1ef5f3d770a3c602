// Other subsystems as the shell uses them. Each may be missing: look it up at the moment of use, `ZNK_PERFIL?.nick()`.
import type { AudioEngine } from '../audio/audio.ts';

export type ModeChoice = 'treino' | 'arcade' | 'real';

export interface ModePicker {
  abrir(chosen: (choice: ModeChoice) => void): void;
}

export interface ModePickerHooks {
  onModeSelect(choice: ModeChoice): void;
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

/** Whoever has something to share says what, at the moment of the press. */
export interface ShareOptions {
  texto: () => string;
  link: () => string;
  /** A PNG to go with it. */
  imagem?: () => Promise<Blob | null>;
}

export interface Share {
  /** Markup of a row of buttons, with some of "baixar" and "mais" before them; `ligar` gives those in an element their work. */
  botoesHtml(extras?: readonly string[]): string;
  ligar(host: HTMLElement, options: ShareOptions): void;
  /** What an invitation says before its link. */
  textoIndicacao(): string;
  abrirCartao(card: ShareCardData): void;
  bonusGuardar(bonus: ShareBonus & { pista: string; sub: string; vencedor: string; minhaPos: number | null }): void;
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

export interface PerformanceMeter {
  /** One frame, by its timestamp in ms. */
  quadro(now: number): void;
}

/** The shell of the desktop app. */
export interface DesktopShell {
  toggleFullscreen?(): void;
  onFullscreen?(changed: (full: boolean) => void): void;
}
