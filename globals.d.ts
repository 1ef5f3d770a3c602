// Every global of the game, with the type that its owner exports.
import type { Bordas } from './content/bordas.ts';
import type { Circuitos } from './content/circuitos.ts';
import type { Content } from './content/content.ts';
import type { PistaLivre } from './content/pista-livre.ts';
import type { Render } from './render/render.ts';
import type { DeterministicMath } from './sim/dmath.ts';
import type { Replay } from './sim/replay.ts';
import type { Simulation } from './sim/sim.ts';

declare global {
  var ZNK_MATH: DeterministicMath;
  var ZNK2: Simulation;
  var ZNK_CIRCUITOS: Circuitos;
  var ZNK_CONTENT: Content;
  var ZNK_REPLAY: Replay;
  var ZNK_PISTA_LIVRE: PistaLivre | undefined;
  var ZNK_BORDAS: Bordas | undefined;
  var ZNK_RENDER: Render;
  /** The device's own render resolution. */
  var ZNK_RES_PADRAO: () => 'hd' | 'fhd';
  /** False paints the ground live in every frame. */
  var ZNK_CHAO: boolean | undefined;
  /** Switches of the address: figures over the frame, the cars' tyres and steering, their support points, flames of mesh cars. */
  var ZNK_DEBUG: boolean | undefined;
  var ZNK_CONTACTS: boolean | undefined;
  var ZNK_GROUNDING: boolean | undefined;
  var ZNK_CAR360: boolean | undefined;
}
