// Work that takes long is done one by one for each player: whoever asks for heaps of it keeps only themselves waiting.

/** By whom or what the work is for: what was asked for last. */
const last = new Map<string, Promise<unknown>>();

export async function oneByOne<Result>(key: string, work: () => Promise<Result>): Promise<Result> {
  const turn = (last.get(key) ?? Promise.resolve()).then(work);
  const over = turn.catch(() => undefined);
  last.set(key, over);
  await over;
  if (last.get(key) === over) last.delete(key);
  return turn;
}
