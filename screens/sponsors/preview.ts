// A board at full size, as drivers see it, with the advertiser's art on it.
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
export const artOf = (address: string): Promise<HTMLImageElement | null> => carregarImg(address, !address.startsWith('data:')).catch(() => null);
