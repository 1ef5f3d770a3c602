// What other modules may take from the running game. Every member is the live thing, never a copy.
import { falar } from './events/speech.ts';
import { handleEvents } from './events/events.ts';
import { finishRace } from './finish.ts';
import { drawHud } from './hud/hud.ts';
import { drawMinimap } from './hud/minimap.ts';
import { drawStandings } from './hud/standings.ts';
import { readInput, touchState } from './input/input.ts';
import { renderer } from './picture.ts';
import { profile, save } from './profile.ts';
import { startRace } from './race/start.ts';
import { buildStages } from './screens/city.ts';
import { buildGarage } from './screens/driver-select.ts';
import { buildModes } from './screens/stake.ts';
import { buildShop } from './screens/workshop.ts';
import { show } from './screens.ts';
import { state } from './state.ts';
import { activeWager, wallet } from './wallet-chip.ts';

/** The renderer must be there. */
export const gameApi = () => ({
  wallet,
  /** The service that charges and settles right now. */
  get carteira() {
    return activeWager();
  },
  state,
  startRace,
  show,
  finishRace,
  buildGarage,
  buildStages,
  buildModes,
  buildShop,
  renderer,
  profile,
  save,
  touchState,
  readInput,
  handleEvents,
  falar,
  drawStandings,
  drawHud,
  drawMinimap,
});
export type GameApi = ReturnType<typeof gameApi>;
