// What is held down. A tap between two ticks of the race counts until a tick has seen it.
import { state } from '../state.ts';

/** Ticks of the running race. */
const tickAtual = (): number => (state.race?.ticks ?? 0) | 0;

export class Latch {
  /** 1 while held, 0 after. */
  readonly held: Record<string, number>;
  private readonly tappedAt = new Map<string, number>();

  constructor(held: Record<string, number> = {}) {
    this.held = held;
  }

  press(name: string): void {
    this.held[name] = 1;
    this.tappedAt.set(name, tickAtual());
  }

  release(name: string): void {
    this.held[name] = 0;
  }

  /** Held now, or pressed since the last tick. */
  reads(name: string): boolean {
    if (this.held[name]) return true;
    const at = this.tappedAt.get(name);
    if (at === undefined) return false;
    if (tickAtual() <= at) return true;
    this.tappedAt.delete(name);
    return false;
  }

  clear(): void {
    for (const name of Object.keys(this.held)) this.held[name] = 0;
    this.tappedAt.clear();
  }
}
