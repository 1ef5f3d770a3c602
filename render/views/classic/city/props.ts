// Painted houses and trees that a city may bring along, in place of its boxes.

import type { PropSetRef, TrackDef } from '../../../../content/tracks.ts';
import { TUNE } from '../../../cars/tune.ts';
import { fetchData } from '../../../data-file.ts';
import { stamp } from '../../../effects/light.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import type { Context, View } from '../../../view.ts';
import type { CityBuilding } from './plan.ts';

/** The most pictures that are asked for of either kind. */
const PROP_BUDGET = 22;
const FADED = 0.16;
const GLOW = 0.16;

/** Names for plots behind the road, and for those between road and camera. */
type PropLists = Pick<PropSetRef, 'tall' | 'low'>;

/** The set in force, as addresses of pictures. */
const PROPS = { dir: null as string | null, tall: [] as string[], low: [] as string[] };

export function loadProps(def: TrackDef): void {
  const { props } = def;
  if (props && props.dir === PROPS.dir) return;
  Object.assign(PROPS, { dir: props?.dir ?? null, tall: [], low: [] });
  if (!props) return;
  if (props.tall || props.low) takeSet(props.dir, props);
  else void readManifest(props.dir);
}

async function readManifest(dir: string): Promise<void> {
  const lists = await fetchData<PropLists>(`props/${dir}/manifest.json`);
  // The track may have changed meanwhile.
  if (PROPS.dir !== dir) return;
  if (lists) takeSet(dir, lists);
  else PROPS.dir = null;
}

function takeSet(dir: string, { tall, low }: PropLists): void {
  PROPS.tall = sampleProps(dir, tall);
  PROPS.low = sampleProps(dir, low);
}

/** An even stride through a list, so that a small share of it still shows all its kinds. */
function sampleProps(dir: string, names: readonly string[] = []): string[] {
  const count = Math.min(PROP_BUDGET, names.length);
  const urls = Array.from({ length: count }, (_, k) => assetUrl(`props/${dir}/${names[Math.floor((k * names.length) / count)]}.webp`));
  urls.forEach(lazyImage);
  return urls;
}

/** The painting for a plot, once it has loaded. */
export function propFor(b: CityBuilding): HTMLImageElement | null {
  const band = b.near ? PROPS.low : PROPS.tall;
  return band.length > 0 ? lazyImage(band[b.seed % band.length]!) : null;
}

export function drawProp(view: View, g: Context, b: CityBuilding, image: HTMLImageElement): void {
  const metre = Math.SQRT2 * view.ppm;
  const scale = Math.min((TUNE.propSpan * metre) / image.width, (TUNE.propMaxH * metre) / image.height);
  const w = image.width * scale;
  const h = image.height * scale;
  const x = view.toScreen(b.x, 0, b.z).x - w / 2;
  const y = view.toScreen(b.x + b.w / 2, 0, b.z + b.d / 2).y - h;
  const hero = b.depth > view.heroDepth ? view.heroScreen : null;
  const covers =
    hero !== null && hero.x > x - view.ppm && hero.x < x + w + view.ppm && hero.y > y && hero.y < y + h + view.ppm;
  stamp(g, image, x, y, w, h, covers ? FADED : 1);
  if (!covers && view.quality > 0) stamp(view.gg, image, x, y, w, h, GLOW);
}
