// One tree in the wind.

import type { Context } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';
import type { SceneTree } from './place.ts';

export function desenhaArvore(_scene: Cenario, _g: Context, _tree: SceneTree): void {}
