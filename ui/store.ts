// The browser's stores, which may be full, forbidden or hold anything: reading and writing never throws.

export interface Store {
  get(key: string): string | null;
  /** False when the browser refused. */
  set(key: string, value: string): boolean;
  remove(key: string): void;
  /** The stored record, or null when there is none that can be read. */
  getJson(key: string): unknown;
  setJson(key: string, value: unknown): boolean;
  keys(): string[];
}

export const local = guarded(() => localStorage);
/** Lives as long as the tab. */
export const session = guarded(() => sessionStorage);

function guarded(storage: () => Storage): Store {
  const get = (key: string): string | null => attempt(() => storage().getItem(key), null);
  const set = (key: string, value: string): boolean =>
    attempt(() => {
      storage().setItem(key, value);
      return true;
    }, false);
  return {
    get,
    set,
    remove: (key) => attempt(() => storage().removeItem(key), undefined),
    getJson: (key) => attempt(() => JSON.parse(get(key) ?? 'null') as unknown, null),
    setJson: (key, value) => set(key, JSON.stringify(value)),
    keys: () => attempt(() => Object.keys(storage()), []),
  };
}

function attempt<T>(action: () => T, otherwise: T): T {
  try {
    return action();
  } catch {
    return otherwise;
  }
}
