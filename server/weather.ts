// The weather at the circuits, as the forecast service of the settings tells it: asked for everybody, and with a key that no
// page sees.
import { FORECAST, forecastAt } from '../protocol/weather.ts';
import type { Family } from './answers.ts';

/** Milliseconds between two questions, whatever came of the first, and of waiting for an answer. */
const FRESH = 10 * 60_000;
const PATIENCE = 8_000;

let asked = { at: -Infinity, answer: Promise.resolve<unknown>(null) };

export const weather: Family = {
  answers: [
    {
      call: { method: 'GET', path: FORECAST },
      async give({ setup }, context) {
        if (setup.weather && Math.abs(Date.now() - asked.at) > FRESH) asked = { at: Date.now(), answer: ask(setup.weather) };
        return context.json(await asked.answer);
      },
    },
  ],
};

/** Null without an answer: its words may hold the key. */
async function ask(service: string): Promise<unknown> {
  try {
    const reply = await fetch(forecastAt(service), { signal: AbortSignal.timeout(PATIENCE) });
    if (reply.ok) return await reply.json();
    console.error('No weather: the forecast service answered', reply.status);
  } catch (error) {
    const { name, cause } = error as Error & { cause?: { code?: string } };
    console.error('No weather from the forecast service:', cause?.code ?? name);
  }
  return null;
}
