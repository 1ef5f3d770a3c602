// Paintings in elements of their own, which may be taken down before they have come.

/** Resolves once the painting has come, or won't. */
export function hang(image: HTMLImageElement, address: string): Promise<unknown> {
  const settled = new Promise((done) => {
    for (const end of ['load', 'error', 'abort']) image.addEventListener(end, done, { once: true });
  });
  image.src = address;
  return settled;
}

/** Frees its memory. Browsers don't tell of a load that ends like this, and what waits for it keeps others from the line. */
export function takeDown(image: HTMLImageElement): void {
  image.removeAttribute('src');
  image.dispatchEvent(new Event('abort'));
}
