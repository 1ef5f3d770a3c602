// What other modules may take from the running game. Every member is the live thing, never a copy.
import { falar } from '../race/events/speech.ts';
import { handleEvents } from '../race/events/events.ts';
import { drawHud } from '../race/hud/hud.ts';
import { drawMinimap } from '../race/hud/minimap.ts';
import { drawStandings } from '../race/hud/standings.ts';
import { readInput, touchState } from '../race/input/input.ts';
import { renderer } from '../race/picture.ts';
import { profile, save } from '../race/profile.ts';
import { startRace } from '../race/start.ts';
import { buildStages } from '../screens/city/city.ts';
import { buildGarage } from '../screens/drivers/driver-select.ts';
import { buildModes } from '../screens/stake/stake.ts';
import { buildShop } from '../screens/garage/workshop.ts';
import { show } from '../screens/screens.ts';
import { state } from '../race/state.ts';
import { activeWager, wallet } from '../wallet/connection.ts';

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
  finishRace: () => state.kind?.end(),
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
