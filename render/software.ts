// Whether this machine draws without a graphics card.

import { surface } from './baked.ts';

const BY_PROCESSOR = /swiftshader|llvmpipe|softpipe|basic render|software/i;

let answer: boolean | undefined;

/** Then every pixel costs processor time, and a copy by whole pixels a tenth of any other. */
export function drawsInSoftware(): boolean {
  answer ??= ask();
  return answer;
}

function ask(): boolean {
  const gl = surface(1, 1).getContext('webgl');
  if (!gl) return true;
  const info = gl.getExtension('WEBGL_debug_renderer_info');
  const name = String(gl.getParameter(info?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER));
  gl.getExtension('WEBGL_lose_context')?.loseContext();
  return BY_PROCESSOR.test(name);
}
