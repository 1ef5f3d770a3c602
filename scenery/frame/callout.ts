// The name of the corner that the player comes to.

import { T } from '../../ui/translate.ts';
import { withState, type Context } from '../../render/view.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { CountryColors } from '../people/countries.ts';
import type { Surface } from '../plane.ts';
import type { Site } from '../site.ts';

export interface CornerCallout {
  nome: string;
  /** Seconds on the screen. */
  t: number;
  /** 1 for the first corner of the lap. */
  n: number;
}

interface Callouts extends Pick<Surface, 'R'>, Pick<Site, 'tr' | 'circ'> {
  nomeCirc: string;
  cores: CountryColors;
  chamada: CornerCallout | null;
  /** Index of the last corner called out. */
  curvaVista: number;
}

/** Seconds that a name stays. */
const STAYS = 2.6;
/** CSS pixels that the letters never fall below, and from the plate to the frame's edges. */
const LEAST = { name: 17, circuit: 10 };
const MARGIN = 12;
/** Shares of a lap: how early a corner is called, and for how long it may be. */
const EARLY = 0.008;
const WINDOW = 0.01;

export function chamadaCurva(scene: Callouts, g: Context, hero: Vehicle | null, dt: number): void {
  const corners = scene.circ.curvas;
  // It would stay on the last picture of a race, under whatever is shown over that.
  if (!corners || hero?.s == null || hero.finished || dt === 0) return;
  const lap = hero.s / scene.tr.length;
  corners.forEach(({ nome, s }, i) => {
    const past = lap - (s - EARLY);
    if (past < 0 || past >= WINDOW || scene.curvaVista === i) return;
    scene.curvaVista = i;
    scene.chamada = { nome: cornerName(nome).toUpperCase(), t: 0, n: i + 1 };
  });
  const callout = scene.chamada;
  if (!callout) return;
  callout.t += dt;
  if (callout.t > STAYS) scene.chamada = null;
  else withState(g, () => drawCallout(scene, g, callout, corners.length));
}

/** Names that only describe the corner; others are what it is called everywhere. */
const DESCRIBED: Record<string, string> = { 'Reta oposta': 'Back straight', Grampo: 'Hairpin', Retorno: 'Turnback', Estádio: 'Stadium' };

/** In the player's language. Circuit records keep the names under which their corners are found. */
function cornerName(nome: string): string {
  const number = /^Curva (\d+)$/.exec(nome)?.[1];
  if (number) return T('Turn {n}').replace('{n}', number);
  return T(Object.hasOwn(DESCRIBED, nome) ? DESCRIBED[nome]! : nome);
}

/** Thumbs lie where the name would be: then it stands in the middle. */
const thumbsAreOn = (): boolean => document.getElementById('touch')?.classList.contains('on') === true;

function drawCallout({ R, nomeCirc, cores }: Callouts, g: Context, { nome, t, n }: CornerCallout, corners: number): void {
  const { W, H } = R;
  const alpha = Math.min(1, 4 * t, 2.5 * (STAYS - t));
  const size = Math.round(Math.max(0.034 * H, LEAST.name * R.dot));
  const small = Math.round(Math.max(0.018 * H, LEAST.circuit * R.dot));
  const height = small * 1.5 + size * 1.35;
  const font = (weight: number, px: number): string => `${weight} ${px}px 'Chakra Petch', Arial, sans-serif`;
  g.globalAlpha = alpha;
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.font = font(700, small);
  const circuit = `${nomeCirc} · ${n}/${corners}`;
  const above = g.measureText(circuit).width;
  g.font = font(800, size);
  const w = Math.max(above, g.measureText(nome).width) + 1.6 * size;
  const inMiddle = thumbsAreOn();
  const left = inMiddle ? W / 2 - w / 2 : MARGIN * R.dot;
  const top = Math.round((inMiddle ? 0.86 * H - height / 2 : H - MARGIN * R.dot - height) + (1 - alpha) * 0.01 * H);
  g.fillStyle = 'rgba(8,10,14,0.62)';
  g.fillRect(left, top, w, height);
  cores.forEach((color, half) => {
    g.fillStyle = color;
    g.fillRect(left + (half * w) / 2, top, w / 2, 0.12 * size);
  });
  g.fillStyle = '#FFFFFF';
  g.fillText(nome, left + w / 2, top + height - 0.66 * size);
  g.font = font(700, small);
  g.fillStyle = 'rgba(255,255,255,0.7)';
  g.fillText(circuit, left + w / 2, top + 0.12 * size + 0.78 * small);
}
