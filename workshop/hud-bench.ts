// Measures what the instruments cost. Runs in the game's own page, opened with `?auto=1`, and needs nothing but it.

/** Milliseconds a frame: the calls, and the browser's styles and layout that follow from them. */
export interface HudCost {
  calls: number;
  layout: number;
  /** Both together, in the slowest twentieth of the frames. */
  p95: number;
}

export async function benchHud(frames = 900): Promise<HudCost> {
  const { state, handleEvents, drawHud, drawMinimap, drawStandings } = ZNK_GAME;
  const race = state.race!;
  while (race.time < 3) race.tick();
  state.running = false;
  const calls: number[] = [];
  const layout: number[] = [];
  for (let i = 0; i < frames; i++) {
    await new Promise(requestAnimationFrame);
    race.tick();
    handleEvents();
    document.body.getBoundingClientRect();
    const began = performance.now();
    drawHud(1 / 60);
    drawMinimap();
    drawStandings();
    const called = performance.now();
    document.body.getBoundingClientRect();
    calls.push(called - began);
    layout.push(performance.now() - called);
  }
  const at = (list: number[], share: number): number => list.toSorted((a, b) => a - b)[Math.floor(share * list.length)]!;
  return { calls: at(calls, 0.5), layout: at(layout, 0.5), p95: at(calls.map((cost, i) => cost + layout[i]!), 0.95) };
}
