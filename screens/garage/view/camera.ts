// The camera that walks around the car. Angles are radians and never wrap: a full turn more is another place on the way.

/** How cars are seen that have photos of their own, and those that are drawn from a race's pictures. */
interface Preset {
  /** Degrees, zoom, and pan in shares of the stage. */
  yaw: number;
  zoom: number;
  pan: readonly [x: number, y: number];
}
type Preseted = Record<string, Preset | undefined> & { frente: Preset };

export const CAMS: Preseted = {
  frente: { yaw: 45, zoom: 1, pan: [0, 0] },
  lado: { yaw: 135, zoom: 1.1, pan: [0, 0] },
  trasa: { yaw: 270, zoom: 1.05, pan: [0, -0.02] },
  ré: { yaw: 225, zoom: 1.15, pan: [0, -0.01] },
  roda: { yaw: 135, zoom: 1.6, pan: [0.1, -0.03] },
};

/** Three turns of the wheel above the least. */
const Z_INICIAL = 1.26;
const photo = (yaw: number, zoom = Z_INICIAL): Preset => ({ yaw, zoom, pan: [0, 0] });
const CAMS_FOTO: Preseted = { frente: photo(45), lado: photo(135), trasa: photo(225), ré: photo(180), roda: photo(135, 1.35) };

const CLOSEST = 2;
const FOCUS = 1.12;
/** Still frames after which the camera settles. */
const STILL = 12;
/** Degrees that are no difference. */
const CLOSE = 0.4;

export interface Camera {
  /** The car has photos. */
  photos: boolean;
  /** Where the camera is, and where it goes: angle, zoom, pan in shares of the stage. */
  yaw: number;
  yawAlvo: number;
  zoom: number;
  zoomAlvo: number;
  pan: [x: number, y: number];
  panTarget: readonly [x: number, y: number];
  /** Radians a frame that a fling still has. */
  vel: number;
  /** The preset that it stands for, until the player turns the car. */
  cam: string | null;
  /** Nothing but the car is to be seen. */
  foco: boolean;
  /** A finger holds the car. */
  held: boolean;
  parado: number;
}

const radians = (degrees: number): number => (degrees * Math.PI) / 180;
const degrees = (angle: number): number => (angle * 180) / Math.PI;
const modulo = (value: number, by: number): number => ((value % by) + by) % by;

/** As it stands for a car that has just come in. */
export function newCamera(photos: boolean): Camera {
  const camera: Camera = {
    photos, yaw: radians(45), yawAlvo: radians(45), zoom: 1, zoomAlvo: 1, pan: [0, 0], panTarget: [0, 0], vel: 0, cam: null, foco: false, held: false, parado: 0,
  };
  irPara(camera, 'frente');
  camera.zoom = camera.zoomAlvo = zInicial(camera);
  return camera;
}

const zInicial = ({ photos }: Camera): number => (photos ? Z_INICIAL : 1);
const presetOf = ({ photos }: Camera, name: string): Preset => {
  const presets = photos ? CAMS_FOTO : CAMS;
  return presets[name] ?? presets.frente;
};

/** Goes to a preset, the shortest way round. */
export function irPara(camera: Camera, name: string): void {
  const { yaw, zoom, pan } = presetOf(camera, name);
  const turn = modulo(radians(yaw) - camera.yawAlvo + Math.PI, 2 * Math.PI) - Math.PI;
  Object.assign(camera, { yawAlvo: camera.yawAlvo + turn, zoomAlvo: zoom, panTarget: pan, vel: 0, cam: name });
}

export function zoomBy(camera: Camera, factor: number): void {
  camera.zoomAlvo = Math.min(CLOSEST, Math.max(camera.photos ? 1 : 0.8, camera.zoomAlvo * factor));
}

export function alternaFoco(camera: Camera): void {
  camera.foco = !camera.foco;
  if (camera.foco) camera.zoomAlvo = zInicial(camera) * FOCUS;
  else camera.zoomAlvo = !camera.photos && camera.cam ? presetOf(camera, camera.cam).zoom : zInicial(camera);
}

/**
 * One frame on. Answers whether the picture changes. `rest` tells for an angle how far from it the car stands whole,
 * in degrees.
 */
export function step(camera: Camera, rest: (yaw: number) => number): boolean {
  const flung = !camera.held && Math.abs(camera.vel) > 0.0002;
  if (flung) {
    camera.yawAlvo += camera.vel;
    camera.vel *= 0.93;
  }
  const { yaw, yawAlvo, zoom, zoomAlvo, pan, panTarget } = camera;
  const turns = Math.abs(yawAlvo - yaw) > 0.0004;
  const zooms = Math.abs(zoomAlvo - zoom) > 0.002;
  const pans = pan.some((at, i) => Math.abs(panTarget[i]! - at) > 0.0005);
  if (turns) camera.yaw += 0.16 * (yawAlvo - yaw);
  if (zooms) camera.zoom += 0.14 * (zoomAlvo - zoom);
  if (pans) camera.pan = pan.map((at, i) => at + 0.14 * (panTarget[i]! - at)) as [number, number];
  const moved = turns || zooms || pans;
  camera.parado = moved || flung || camera.held ? 0 : camera.parado + 1;
  if (camera.parado === STILL) {
    const off = rest(camera.yaw);
    if (Math.abs(off) > CLOSE) camera.yawAlvo = camera.yaw + radians(off);
  }
  return moved;
}

/** A car with photos stands whole every 45 degrees. Exactly half-way it goes back. */
export function restOfPhotos(yaw: number): number {
  const past = modulo(Number((degrees(yaw) - 45).toFixed(6)), 45);
  return past > 22.5 ? 45 - past : -past;
}

/** Degrees from the front to where the camera stands, 0 up to 360. */
export const relative = (yaw: number): number => modulo(degrees(yaw) - 45, 360);
