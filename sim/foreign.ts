// Values from a stranger's log, as text: some refuse to become one, some are megabytes long.

/** The longest text that an error repeats. */
const LONGEST = 80;

/** Null for a value that has no text, such as an object with a broken `toString`. */
export function textOrNull(value: unknown): string | null {
  try {
    return String(value);
  } catch {
    return null;
  }
}

/** A value as text; the name of its type where it has none. */
export const toText = (value: unknown): string => textOrNull(value) ?? typeof value;

/** A value as errors repeat it. */
export function quoted(value: unknown): string {
  const text = toText(value);
  return text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text;
}
