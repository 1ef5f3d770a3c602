// The painted crowd from which every row of a stand is cut.

import { imutavel, type Picture } from '../../render/baked.ts';

export function pintaPovo(): Picture {
  return imutavel(1560, 460, () => {});
}
