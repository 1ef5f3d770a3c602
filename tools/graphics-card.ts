// The browsers of tests and pictures draw without a graphics card, and most players' with one: there the game draws more, and in other ways.
import type { Page } from 'playwright-core';

/** Has a page draw as it would with a graphics card; call it before the page is opened. */
export async function pretendCard(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const UNMASKED_RENDERER_WEBGL = 0x9246;
    const { getParameter } = WebGLRenderingContext.prototype;
    WebGLRenderingContext.prototype.getParameter = function (name) {
      return name === UNMASKED_RENDERER_WEBGL ? 'Graphics card' : getParameter.call(this, name);
    };
  });
}
