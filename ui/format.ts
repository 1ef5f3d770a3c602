// Times, counts and addresses as players read them.

/** m:ss.cc */
export function fmtTime(seconds: number): string {
  const hundredths = Math.round(seconds * 100);
  const rest = ((hundredths % 6000) / 100).toFixed(2).padStart(5, '0');
  return `${Math.floor(hundredths / 6000)}:${rest}`;
}

/** Always one decimal, halves upwards: 19 reads 19.0. */
export const tenths = (value: number): string => (Math.round(value * 10) / 10).toFixed(1);

/** 12,345; whatever is no number reads 0. */
export const count = (value: unknown): string => (Number(value) || 0).toLocaleString('en-US');

/** Whole millions and thousands in short: 3M, 300K, 2500K; all else as `count`. */
export function short(value: unknown): string {
  const number = Number(value) || 0;
  const [unit, letter] = number >= 1e6 && number % 1e6 === 0 ? [1e6, 'M'] : [1e3, 'K'];
  return number >= 1e3 && number % unit === 0 ? `${number / unit}${letter}` : count(number);
}

/** Days, hours and minutes until a moment: 2d 5h 17m */
export function timeLeft(until: number): string {
  const minutes = Math.floor(Math.max(0, until - Date.now()) / 60_000);
  return `${Math.floor(minutes / 1440)}d ${Math.floor((minutes % 1440) / 60)}h ${minutes % 60}m`;
}

/** The ends of an address: 7xKX…gAsU */
export const curto = (address: string): string => address && `${address.slice(0, 4)}…${address.slice(-4)}`;
