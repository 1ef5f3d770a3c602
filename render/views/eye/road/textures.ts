// Photographic ground in exact perspective, where a graphics card draws it. Everywhere else flat colours serve.

import { surface } from '../../../baked.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { cam } from '../camera.ts';

/** Metres of depth at which the textures have faded out. */
export const TEX_LONGE = 240;
const NAMES = ['asfalto', 'grama', 'brita', 'agua'] as const;
export type TextureName = (typeof NAMES)[number];

/** Triangles on the ground as x, z pairs, under a picture that covers so many metres. */
export interface TexturedGround {
  name: TextureName;
  at: number[];
  metres: number;
  alpha: number;
}

/** Frames in which the layer has to show that it is fast, and the milliseconds that it may take of all of them. */
const TRIAL = 24;
const MOST = 120;

const VERTEX = `
attribute vec2 at;
uniform vec4 place, size;
uniform vec3 eye, tilt;
uniform float metres;
varying vec2 spot;
varying float depth;
void main() {
  vec2 r = at - eye.xz;
  float ahead = dot(r, place.xy);
  depth = ahead * tilt.y + eye.y * tilt.x;
  float up = ahead * tilt.x - eye.y * tilt.y;
  spot = at / metres;
  gl_Position = vec4(
    2. * tilt.z / size.x * dot(r, place.zw) + (2. * size.z / size.x - 1.) * depth,
    2. * tilt.z / size.y * up + (1. - 2. * size.w / size.y) * depth,
    depth - .4, depth);
}`;
const FRAGMENT = `
precision highp float;
uniform sampler2D picture;
uniform float alpha, far;
varying vec2 spot;
varying float depth;
void main() {
  float f = alpha * clamp(1. - (depth - .55 * far) / (.45 * far), 0., 1.);
  gl_FragColor = vec4(texture2D(picture, spot).rgb * f, f);
}`;

class TextureLayer {
  private readonly gl: WebGLRenderingContext;
  private readonly program: WebGLProgram;
  private readonly textures = new Map<TextureName, WebGLTexture>();
  private readonly places: Record<string, WebGLUniformLocation | null> = {};
  private frames = 0;
  private cost = 0;

  constructor() {
    const gl = surface(1, 1).getContext('webgl', { alpha: true, premultipliedAlpha: true, antialias: true, depth: false, stencil: false });
    if (!gl) throw new Error('no layer');
    this.gl = gl;
    this.program = gl.createProgram();
    for (const [type, source] of [[gl.VERTEX_SHADER, VERTEX], [gl.FRAGMENT_SHADER, FRAGMENT]] as const) {
      const shader = gl.createShader(type)!;
      gl.shaderSource(shader, source);
      gl.compileShader(shader);
      gl.attachShader(this.program, shader);
    }
    gl.linkProgram(this.program);
    if (!gl.getProgramParameter(this.program, gl.LINK_STATUS)) throw new Error('no program');
    gl.useProgram(this.program);
    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    const at = gl.getAttribLocation(this.program, 'at');
    gl.enableVertexAttribArray(at);
    gl.vertexAttribPointer(at, 2, gl.FLOAT, false, 0, 0);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    // Then a new one is set up.
    gl.canvas.addEventListener('webglcontextlost', () => (layer = undefined));
  }

  /** Whether all textures have arrived. */
  ready(): boolean {
    for (const name of NAMES) if (!this.textures.has(name)) this.take(name);
    return this.textures.size === NAMES.length;
  }

  private take(name: TextureName): void {
    const image = lazyImage(assetUrl(`visao/${name}.webp`));
    if (!image) return;
    const { gl } = this;
    const texture = gl.createTexture();
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGB, gl.RGB, gl.UNSIGNED_BYTE, image);
    gl.generateMipmap(gl.TEXTURE_2D);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR);
    const sharp = gl.getExtension('EXT_texture_filter_anisotropic');
    if (sharp) {
      const most = gl.getParameter(sharp.MAX_TEXTURE_MAX_ANISOTROPY_EXT) as number;
      gl.texParameterf(gl.TEXTURE_2D, sharp.TEXTURE_MAX_ANISOTROPY_EXT, Math.min(8, most));
    }
    this.textures.set(name, texture);
  }

  draw(g: Context, grounds: readonly TexturedGround[]): void {
    const began = performance.now();
    const { gl } = this;
    const { W, H } = cam;
    const scale = Math.min(2, Math.max(0.5, g.canvas.width / W));
    const [w, h] = [Math.round(W * scale), Math.round(H * scale)];
    if (gl.canvas.width !== w || gl.canvas.height !== h) Object.assign(gl.canvas, { width: w, height: h });
    gl.viewport(0, 0, w, h);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT);
    this.set('place', cam.fx, cam.fz, cam.rx, cam.rz);
    this.set('size', W, H, cam.cx, cam.cy);
    this.set('eye', cam.x, cam.y, cam.z);
    this.set('tilt', cam.sp, cam.cp, cam.F);
    this.set('far', TEX_LONGE);
    for (const { name, at, metres, alpha } of grounds) {
      if (at.length === 0) continue;
      gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(at), gl.STREAM_DRAW);
      gl.bindTexture(gl.TEXTURE_2D, this.textures.get(name)!);
      this.set('metres', metres);
      this.set('alpha', alpha);
      gl.drawArrays(gl.TRIANGLES, 0, at.length / 2);
    }
    g.drawImage(gl.canvas, 0, 0, W, H);
    this.judge(performance.now() - began);
  }

  private set(name: string, ...values: number[]): void {
    const { gl } = this;
    const place = (this.places[name] ??= gl.getUniformLocation(this.program, name));
    if (values.length === 1) gl.uniform1f(place, values[0]!);
    else if (values.length === 3) gl.uniform3fv(place, values);
    else gl.uniform4fv(place, values);
  }

  /** A machine on which the first frames with textures are slow goes on without them. The very first one sets things up. */
  private judge(ms: number): void {
    this.frames += 1;
    if (this.frames === 1 || this.frames > TRIAL) return;
    this.cost += ms;
    if (this.cost > MOST) layer = null;
  }
}

/** Undefined before the first try, null where there will be none. */
let layer: TextureLayer | null | undefined;

/** The layer, once it can draw. */
export function texturas(): TextureLayer | null {
  if (layer === undefined) {
    try {
      layer = drawsInSoftware() ? null : new TextureLayer();
    } catch {
      layer = null;
    }
  }
  return layer?.ready() ? layer : null;
}

export function texturaChao(g: Context, grounds: readonly TexturedGround[]): void {
  layer?.draw(g, grounds);
}
