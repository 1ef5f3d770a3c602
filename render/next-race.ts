// What a bad line kept from one race is asked for again when the next one starts.

const asks: (() => void)[] = [];

export function inNextRace(ask: () => void): void {
  asks.push(ask);
}

export function askAgain(): void {
  for (const ask of asks.splice(0)) ask();
}
