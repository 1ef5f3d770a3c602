// The weather at the real circuits, kept fresh for as long as the page is open.

import { noiteReal } from './weather/choose.ts';
import { AUTODROMOS } from '../protocol/weather.ts';
import { climaRealAtualiza, climaRealCarrega, climaRealDe, VALIDADE_CR } from './weather/live.ts';

if (typeof document !== 'undefined') {
  void climaRealAtualiza();
  setInterval(climaRealAtualiza, VALIDADE_CR);
}

export const climaReal = {
  de: climaRealDe,
  noite: noiteReal,
  atualiza: climaRealAtualiza,
  dados: climaRealCarrega,
  AUTODROMOS,
};
export type LiveWeather = typeof climaReal;
