// The grid: each player's car with its driver behind it. Whoever still owes an answer or an entry stands in the dark.
import type { TableSeat, TableState } from '../../protocol/tables.ts';
import { photoUrl } from '../../race/identity.ts';
import { assetUrl } from '../../render/images.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { plainPortrait } from '../drivers/portraits.ts';
import { fmt } from './amounts.ts';
import { names, ownSeat, type TableDialogState } from './steps.ts';
import { mark, write } from './write.ts';

/**
 * Draws the row of seats and keeps a seat's element for as long as it stands for the same player.
 * Each paint compares the `who` of every index with that of the paint before, builds a place only
 * where it differs, and lets paintSeat write what may change: name, state, bid and marks. Then the
 * list in the document is brought in line, item by item. Before the player has a seat, the row is
 * a single place with their own car.
 */
interface Place {
  element: HTMLElement;
  /** Whom it was built for. */
  who: string;
  bid: HTMLElement;
  name: HTMLElement;
  status: HTMLElement;
}

export interface Seats {
  element: HTMLElement;
  paint(state: TableDialogState): void;
}

export function buildSeats(): Seats {
  const element = h('ol', { class: 'line' });
  let places: Place[] = [];

  return {
    element,
    paint(state) {
      const { mesa, passo, piloto } = state;
      const isSeated = mesa !== null && passo !== 'entrar' && passo !== 'sentar';
      const seated = isSeated ? mesa.jogadores : [];
      // The larger number wins, so nobody is dropped if more sit there than the capacity says. A
      // capacity of 4 with 2 players gives 4 places, the last two free.
      const count = isSeated ? Math.max(mesa.capacidade, seated.length) : 1;
      const called = names(seated);
      element.style.setProperty('--seats', String(count));
      places = Array.from({ length: count }, (_, index) => {
        const seat = seated[index];
        // Without a seat the player's own car waits there, its lights off.
        const waits = isSeated ? null : piloto;
        // The key holds what build fixes in the element: the driver and the photo, along with the
        // slot. A new nickname isn't part of it, because paintSeat writes the name anyway. Free
        // places share the empty key and are reused as well.
        const who = seat ? `${seat.slot} ${seat.piloto} ${seat.perfil?.foto ?? ''}` : (waits ?? '');
        const place = places[index]?.who === who ? places[index] : build(who, seat?.piloto ?? waits, seat?.perfil?.foto);
        if (seat) paintSeat(place, seat, called[index]!, state);
        else mark(place.element, { free: true, dark: true });
        if (!seat) write(place.status, isSeated ? `${T('WAITING')} ⏳` : '');
        return place;
      });
      // Who stays is left where they are: WebKit doesn't paint a canvas any more that is put in anew.
      for (const [index, { element: place }] of places.entries()) {
        const there = element.children[index];
        if (!there) element.append(place);
        else if (there !== place) there.replaceWith(place);
      }
      // The loop above only reaches the first `count` items; what a longer row left behind goes
      // here.
      while (element.childElementCount > count) element.lastElementChild!.remove();
    },
  };
}

/**
 * Makes the fixed parts of a place and leaves bid, name and status empty for the painting. Without
 * a driver there is no car or portrait, just the free place.
 */
function build(who: string, driver: string | null, foto?: string): Place {
  const bid = h('span', { class: 'bid' });
  const name = h('b');
  const status = h('span', { class: 'state' });
  // If the photo fails to load, its whole frame is removed, not just the image, so no empty circle
  // stays beside the name.
  const face = foto && h('span', { class: 'ui-face' }, h('img', { src: photoUrl(foto), alt: '', on: { error: ({ target }) => (target as Element).parentElement!.remove() } }));
  const car = (): HTMLElement => h('img', { class: 'car', src: assetUrl(`cars/grade-${driver}.webp`), alt: '' });
  const element = h(
    'li',
    { class: 'seat', 'data-id': driver },
    // The second car is the first one's reflection.
    driver && h('span', { class: 'pair' }, h('span', { class: 'cat' }, plainPortrait(driver)), car(), car()),
    bid,
    h('span', { class: 'name' }, face, name),
    status,
  );
  return { element, who, bid, name, status };
}

function paintSeat({ element, bid, name, status }: Place, seat: TableSeat, called: string, state: TableDialogState): void {
  const mesa = state.mesa!;
  // Comparing by reference works because ownSeat returns an entry of the same `jogadores` array
  // that paint passes in here.
  const own = seat === ownSeat(state);
  const paid = seat.status === 'pago';
  write(name, own ? `${called} · ${T('you')}` : called);
  write(status, state.passo === 'correndo' ? '' : paid ? `${T('PAID')} 💸` : `${T('READY')} ✅`);
  mark(status, { paid });
  mark(element, { me: own, dark: isDark(seat, mesa) && state.passo !== 'correndo' });
  const { proposta } = mesa;
  const proposed = proposta !== null && proposta.slot === seat.slot;
  // null means no answer yet, which is not the same as a refusal: false owes nothing any more.
  const owes = proposta !== null && seat.aceitou === null;
  // With a raise on the table, the proposer gets a full chip with the amount, one who agreed a
  // chip with the words, and one who still owes an answer the waiting mark without text.
  mark(bid, { 'ui-chip': proposta !== null && !owes, full: proposed, go: !proposed, 'ui-wait': owes });
  write(bid, proposed ? `${fmt(proposta.valorRaw)} $MUZZO` : proposta && seat.aceitou ? T('I AM IN') : '');
}

/**
 * While entries are collected, only payment counts, even if a raise was agreed before. Otherwise a
 * seat is dark only when a raise waits for its answer, so without a proposal all are lit.
 */
const isDark = ({ status, aceitou }: TableSeat, mesa: TableState): boolean =>
  mesa.status === 'cobrando' ? status !== 'pago' : mesa.proposta !== null && aceitou === null;
