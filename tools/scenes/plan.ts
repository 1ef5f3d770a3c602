// What the plan of a circuit's surroundings holds.

import type { SceneDef } from '../../content/circuits/scene.ts';
import type { Land } from './land.ts';

export interface Plan {
  /** Of the circuit. */
  id: string;
  facts: Pick<SceneDef, 'tipo' | 'placa' | 'bandeira' | 'arqTemp' | 'nome' | 'fauna' | 'clima'>;
  compose(land: Land): void;
}
