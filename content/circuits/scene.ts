// What surrounds a circuit: the record that the scene tool writes and the scenery is built from.

/** x and z in metres: south and east, as in the circuit record before its turn. */
export type Place = [x: number, z: number];

/** Three or more corners, either way round; the first is not repeated. */
export type Outline = Place[];

export interface SceneDef {
  /** Credit of the sources. */
  fonte: string;
  /** "rua" is a street circuit: walls of concrete, no gravel. */
  tipo?: string;
  /** Heights in metres. Kinds: "predio", "telhado" (an open roof on pillars), "boxes" (pit garages). */
  predios: { p: Outline; h: number; k: string }[];
  arquibancadas: { p: Outline; h: number }[];
  /** Kinds: "grama", "mata" (woods), "asfalto", "cais" (quay). */
  chao: { k: string; p: Outline }[];
  agua: { p: Outline }[];
  /** Polylines with their width in metres and their class. */
  ruas: { w: number; k: string; p: Place[] }[];
  /** x, z and scale. */
  arvores: [x: number, z: number, scale: number][];
  cercas: { k: string; p: Place[] }[];
  /** Middle of the pit lane. */
  pitLane: Place[];
  fauna: string[];
  /** Weather names; the draw weighs them. */
  clima: string[];
  /** The name board. */
  placa?: { text: string; color: string };
  /** Country code. */
  bandeira?: string;
  /** Corners that get a temporary grandstand. */
  arqTemp?: string[];
  /** The circuit's name as the corner callout shows it. */
  nome?: string;
}

export type SceneTable = Record<string, SceneDef>;
