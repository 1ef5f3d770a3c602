// Many pictures in one file: a request for each would cost more than the pictures.

export type Cell = readonly [x: number, y: number, w: number, h: number];

/** The pictures in these cells of a file. Raises when it can't be had. */
export async function cutSheet(url: string, cells: readonly Cell[]): Promise<ImageBitmap[]> {
  const reply = await fetch(url);
  if (!reply.ok) throw new Error(`${url}: ${reply.status}`);
  const sheet = await createImageBitmap(await reply.blob());
  const pictures = await Promise.all(cells.map((cell) => createImageBitmap(sheet, ...cell)));
  sheet.close();
  return pictures;
}
