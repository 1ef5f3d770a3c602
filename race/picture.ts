// The page's one renderer.
import { Renderer } from '../render/renderer.ts';
import { element } from '../ui/page.ts';

export let renderer: Renderer;

export function setUpRenderer(): void {
  renderer = new Renderer(element<HTMLCanvasElement>('game'));
  addEventListener('resize', () => renderer.resize());
}
