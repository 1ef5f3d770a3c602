// How the doors fit into the window: side by side or as a carousel, with as many words as leave the pictures room.
// All is measured by layout offsets: on a page turned by software the screen's own rectangles lie on their side.
import type { ModeChoice } from '../../race/neighbours.ts';
import { clamp } from '../../maths/numbers.ts';
import { girado } from '../../ui/page.ts';
import type { Door, Doors } from './doors.ts';

/** Pixels of the pictures, a side. */
const ART = 960;
/** Pixels between a door's edge and what is in it. */
const INSET = 1.5;
/** Milliseconds. */
const REST = 160;
const SMOOTH = 700;
const INSTANT = 80;
const TIGHT = ['aperta1', 'aperta2', 'aperta3'] as const;

/** The page scrolls the row by itself until then. */
let rolando = 0;
let fitting = 0;
let reading = 0;

/** `onCentral` hears of the door that the player has scrolled to. */
export function watchLayout(doors: Doors, onCentral: (id: ModeChoice) => void): void {
  let resting = 0;
  addEventListener('resize', () => {
    clearTimeout(resting);
    resting = window.setTimeout(() => void (doors.isOpen() && layOut(doors)), REST);
  });
  void document.fonts?.ready.then(() => measure(doors));
  doors.row.addEventListener('scroll', () => {
    if (!isCarousel(doors) || rolando || reading) return;
    reading = requestAnimationFrame(() => {
      reading = 0;
      const id = mostCentral(doors);
      if (doors.isOpen() && !rolando && id !== doors.chosen()) onCentral(id);
    });
  });
  doors.row.addEventListener('scrollend', () => scrollsItself(0));
}

export const isCarousel = ({ overlay }: Doors): boolean => overlay.classList.contains('carrossel');

/** At every opening, and when the window has another size. */
export function layOut(doors: Doors): void {
  const desk = document.body.classList.contains('desk') && !girado();
  // Other screens shrink to fit into a narrow window; here the doors scroll instead.
  const k = desk ? clamp(innerHeight / 720, 0.75, 3) : 1;
  doors.overlay.style.setProperty('--k', k.toFixed(3));
  const [w, h] = girado() ? [innerHeight, innerWidth] : [innerWidth / k, innerHeight / k];
  const carousel = w < (desk ? 1000 : 520);
  const classes = { carrossel: carousel, medio: carousel && w >= 640, baixo: !desk && h < 640, mini: !desk && h < 470 };
  for (const [name, on] of Object.entries(classes)) doors.overlay.classList.toggle(name, on);
  center(doors, doors.chosen(), 'instant');
  measure(doors);
}

export function center(doors: Doors, id: ModeChoice, behavior: 'smooth' | 'instant'): void {
  if (!isCarousel(doors)) return;
  const { row } = doors;
  scrollsItself(behavior === 'smooth' ? SMOOTH : INSTANT);
  row.scrollTo({ left: middle(doors.of(id).panel) - row.clientWidth / 2, behavior });
}

function scrollsItself(duration: number): void {
  clearTimeout(rolando);
  rolando = duration && window.setTimeout(() => (rolando = 0), duration);
}

const middle = (panel: HTMLElement): number => panel.offsetLeft + panel.offsetWidth / 2;

function mostCentral({ row, all }: Doors): ModeChoice {
  const centre = row.scrollLeft + row.clientWidth / 2;
  const away = ({ panel }: Door): number => Math.abs(middle(panel) - centre);
  return all.reduce((best, door) => (away(door) < away(best) ? door : best)).mode.id;
}

/** Takes words away until the pictures have room, then sets each picture so that its cars stand over the name. */
export function measure(doors: Doors): void {
  cancelAnimationFrame(fitting);
  fitting = requestAnimationFrame(() => {
    if (!doors.isOpen()) return;
    const { classList } = doors.overlay;
    classList.remove(...TIGHT);
    for (const [level, name] of TIGHT.entries()) {
      if (!doors.all.some((door) => isTight(door, level))) break;
      classList.add(name);
    }
    doors.all.forEach(frameArt);
  });
}

function isTight(door: Door, level: number): boolean {
  if (!door.panel.offsetHeight) return false;
  const last = ([...door.column.children] as HTMLElement[]).findLast((part) => part.offsetHeight > 0)!;
  return last.offsetTop + last.offsetHeight > door.column.clientHeight + 1 || artWindow(door) < (level === 0 ? 0.4 : 0.2);
}

/** The share of a door above its name. */
const artWindow = ({ panel, title }: Door): number => (panel.offsetHeight ? (title.offsetTop + INSET) / panel.offsetHeight : 1);

function frameArt(door: Door): void {
  const { offsetWidth: width, offsetHeight: height, style } = door.panel;
  if (!width || !height) return;
  const share = Math.max(0.12, artWindow(door));
  const box = Math.min(1, share + 0.08);
  const scale = Math.max(width, box * height) / ART;
  const overflow = ART * scale - box * height;
  const y = overflow > 0.5 ? clamp(((door.mode.ancora * scale - share * height) / overflow) * 100, 0, 100) : 50;
  style.setProperty('--arte-h', `${(box * 100).toFixed(2)}%`);
  style.setProperty('--pos-y', `${y.toFixed(1)}%`);
}
