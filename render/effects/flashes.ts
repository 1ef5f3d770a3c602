// Who may light up a large part of the frame, and when: more than three flashes in a second can bring on seizures.

/** Seconds from one to the next. */
const BETWEEN = 0.35;

/** When the next may begin, by the picture's clock. */
let free = 0;

/** Whether one may begin now. What flickers several times keeps others away for as long as that many flashes. */
export function mayFlash(now: number, times = 1): boolean {
  // With a new race the clock may begin anew.
  if (now < free && free - now < 1) return false;
  free = now + BETWEEN * times;
  return true;
}
