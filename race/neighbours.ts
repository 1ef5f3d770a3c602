// Other subsystems as the shell uses them. Each may be missing: look it up at the moment of use, `ZNK_PERFIL?.nick()`.

export type ModeChoice = 'treino' | 'arcade' | 'real';

/** An open table mode, as the server lists it. */
export interface TableModeInfo {
  modo: string;
  nome?: string;
  /** Entry in base units, as decimal text. */
  fichaRaw?: string;
  /** Of a race. */
  jogadores?: number;
  esperando?: number;
  capacidade?: number;
  /** The house's share. */
  taxaPct?: number;
}

/** The shell of the desktop app. */
export interface DesktopShell {
  toggleFullscreen?(): void;
  onFullscreen?(changed: (full: boolean) => void): void;
  /** Downloads the new installer and opens it. */
  instalarAtualizacao?(): Promise<{ ok?: boolean } | null>;
  /** How much of it has arrived, from 0 to 1. */
  aoProgressoAtualizacao?(arrived: (share: number) => void): void;
}
