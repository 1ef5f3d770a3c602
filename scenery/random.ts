// Fixed randomness of the scenery: the same seed dresses a circuit the same way in every race.

/** Xorshift on 32 bits. Not the simulation's generator. */
export class Rnd {
  private state: number;

  constructor(seed: number) {
    this.state = seed >>> 0 || 1;
  }

  /** 0 up to 1. */
  next(): number {
    let s = this.state;
    s ^= s << 13;
    s ^= s >>> 17;
    s ^= s << 5;
    this.state = s >>> 0;
    return this.state / 2 ** 32;
  }

  range(a: number, b: number): number {
    return a + (b - a) * this.next();
  }

  pick<Thing>(list: readonly Thing[]): Thing {
    return list[Math.floor(this.next() * list.length)]!;
  }
}

/** 0 up to 1, fixed by a whole number. */
export function hash(n: number): number {
  let h = n | 0;
  for (let round = 0; round < 2; round++) h = Math.imul(h ^ (h >>> 16), 0x45d9f3b);
  return ((h ^ (h >>> 16)) >>> 0) / 2 ** 32;
}
