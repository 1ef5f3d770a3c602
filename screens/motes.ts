// Small lights that drift through a picture: always the same ones in the same place.

/** Park and Miller's generator: 0 up to 1, the same row for the same start. */
export function parkMiller(start: number): () => number {
  let s = start;
  return () => {
    s = (s * 16_807) % 2_147_483_647;
    return (s - 1) / 2_147_483_646;
  };
}
