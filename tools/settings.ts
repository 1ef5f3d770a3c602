// For tools that work with the server's settings: a wrong one ends them with its one sentence.
import { FullDisk } from '../server/disk.ts';
import { tryPlaces, WrongSetting } from '../server/environment.ts';
import { readSetup, type Setup } from '../server/setup.ts';

/** `places` picks those that must be there before anything starts. */
export async function settings(places: (setup: Setup) => Pick<Setup, 'data' | 'database'> = (setup) => setup): Promise<Setup> {
  try {
    const setup = readSetup(process.env);
    await tryPlaces(places(setup));
    return setup;
  } catch (error) {
    return complain(error as Error);
  }
}

export function complain(error: Error): never {
  if (!(error instanceof WrongSetting || error instanceof FullDisk)) throw error;
  console.error(error.message);
  process.exit(1);
}
