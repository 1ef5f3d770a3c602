// Races whose results count beyond this page: a room of its own, here before the first of them begins. What earlier pages
// have left goes to the server as soon as it has come.
import { startSending } from './outbox.ts';

export { paid, prizes } from './kinds/paid.ts';
export { ranked } from './kinds/ranked.ts';

startSending();
