// What a page's pictures take of the device's memory.
import type { Page } from 'playwright-core';

export interface HeldPicture {
  kind: string;
  w: number;
  h: number;
  /** Its file, or its place on the page. */
  of: string;
}

const KINDS = ['ImageBitmap', 'HTMLImageElement', 'HTMLCanvasElement', 'OffscreenCanvas'];

/** Every picture that the page still holds, be it shown or not; what nobody reaches any more is cleared away before. */
export async function picturesHeld(page: Page): Promise<HeldPicture[]> {
  const line = await page.context().newCDPSession(page);
  const held: HeldPicture[] = [];
  for (const kind of KINDS) {
    const { result: prototype } = await line.send('Runtime.evaluate', { expression: `${kind}.prototype` });
    const { objects } = await line.send('Runtime.queryObjects', { prototypeObjectId: prototype.objectId! });
    const { result } = await line.send('Runtime.callFunctionOn', {
      objectId: objects.objectId!,
      returnByValue: true,
      functionDeclaration: String(function (this: (HTMLImageElement | HTMLCanvasElement)[]) {
        return this.map((one) => ({
          w: 'naturalWidth' in one ? one.naturalWidth : one.width,
          h: 'naturalHeight' in one ? one.naturalHeight : one.height,
          of: 'src' in one ? one.src.replace(/^.*assets\//, '').replace(/\?.*/, '') : one.id,
        }));
      }),
    });
    held.push(...(result.value as Omit<HeldPicture, 'kind'>[]).map((one) => ({ kind, ...one })));
  }
  await line.detach();
  return held.filter(({ w, h }) => w * h > 0);
}

export const megabytes = (pictures: readonly HeldPicture[]): number => pictures.reduce((sum, { w, h }) => sum + (w * h * 4) / 1e6, 0);
