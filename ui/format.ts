// Race times and places as players read them.

/** m:ss.cc */
export function fmtTime(seconds: number): string {
  const hundredths = Math.round(seconds * 100);
  const rest = ((hundredths % 6000) / 100).toFixed(2).padStart(5, '0');
  return `${Math.floor(hundredths / 6000)}:${rest}`;
}

/** Always one decimal, halves upwards: 19 reads 19.0. */
export const tenths = (value: number): string => (Math.round(value * 10) / 10).toFixed(1);
