// What kind of browser this is, as far as wallets care. Read once: a connector changes the text for a moment.

export const USER_AGENT = navigator.userAgent;
const has = (pattern: RegExp): boolean => pattern.test(USER_AGENT);

export const ANDROID = has(/Android/i);
/** Tablets of the same maker call themselves computers, but have more than one touch point. */
export const IOS = has(/iPhone|iPad|iPod/i) || (has(/Macintosh/) && navigator.maxTouchPoints > 1);
export const CELULAR = ANDROID || IOS;
/** An Android browser built on the system's web view. An app's own web view is none: there is no browser to come back to. */
export const NAV_WEBVIEW =
  ANDROID && has(/WebView|Version\/.*Chrome\/\d+\.\d+\.\d+\.\d+/i) && !has(/; wv\)/i);

/** A wallet put itself into the page: an extension, or the wallet app's own browser. */
export const temInjetada = (): boolean => {
  const page = globalThis as { phantom?: { solana?: unknown }; solana?: unknown; solflare?: unknown; backpack?: unknown };
  return Boolean(page.phantom?.solana ?? page.solana ?? page.solflare ?? page.backpack);
};
