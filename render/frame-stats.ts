// What the panel of live figures counts.

export interface FrameStats {
  /** Frames a second and milliseconds a frame, as shown. */
  fps: number;
  ft: number;
  /** Things in the last frame. */
  draws: number;
  /** Seconds and frames since the figures were last renewed, and when the last frame came. */
  acc: number;
  frames: number;
  last: number | null;
}

export function newStats(): FrameStats {
  return { fps: 0, ft: 0, draws: 0, acc: 0, frames: 0, last: null };
}
