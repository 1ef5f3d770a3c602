// Boards as drivers see them with the advertiser's art on them: small ones on cards, and one at full size.
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { solana } from '../../wallet/solana-config.ts';
import { carregarImg, pintarFoto } from './photo.ts';
import { nomePista, type Board } from './state.ts';

const canvas = h('canvas', { id: 'modal-foto', width: 1024, height: 576 });
const title = h('span', { id: 'modal-nome' });
let frame: Dialog | undefined;

/** Art that the server keeps, by its path there. */
export const addressOf = (path: string): string => solana.SERVER + path;

/** `art`: an address, or the data URL of a picture that was just sent. */
export function abrirModal({ id, pista, indice }: Pick<Board, 'id' | 'pista' | 'indice'>, art: string): void {
  frame ??= dialog({
    id: 'modal-previa',
    label: 'Preview',
    title: [title, h('button', { class: 'ui-btn small', on: { click: () => frame!.close() } }, 'Close')],
  });
  fill(title, `${nomePista(pista)} · #${indice}`);
  fill(frame.body, canvas);
  canvas.getContext('2d')!.clearRect(0, 0, canvas.width, canvas.height);
  frame.open();
  frame.box.querySelector('header button')!.textContent = T('Close');
  void artOf(art).then((image) => pintarFoto(canvas, id, image));
}

/** Null for art that can't be had: the photo is shown without it. */
const artOf = (address: string): Promise<HTMLImageElement | null> => carregarImg(address, !address.startsWith('data:')).catch(() => null);

/** One for each place that shows a board, so that its photo is painted once. */
const photos = new Map<string, { canvas: HTMLCanvasElement; art: string }>();

/** The board with this art on it; without art it is marked. */
export function photoWith(id: string, art: string, place = id): HTMLCanvasElement {
  const known = photos.get(place) ?? { canvas: h('canvas', { width: 1024, height: 576, 'aria-hidden': 'true' }), art: '?' };
  photos.set(place, known);
  if (known.art !== art) {
    known.art = art;
    void (art ? artOf(art) : Promise.resolve(null)).then(async (image) => {
      if (known.art === art) known.canvas.hidden = (await pintarFoto(known.canvas, id, image, { frame: !image })) === false;
    });
  }
  return known.canvas;
}
