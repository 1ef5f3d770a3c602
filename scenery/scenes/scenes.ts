// The scene of each circuit, by its id.

import type { SceneDef, SceneTable } from '../scene-def.ts';

function bare(nome: string, bandeira: string, color: string): SceneDef {
  return {
    fonte: '',
    tipo: 'permanent',
    predios: [],
    arquibancadas: [],
    chao: [],
    agua: [],
    ruas: [],
    arvores: [],
    cercas: [],
    pitLane: [],
    fauna: [],
    clima: ['sol'],
    placa: { text: nome, color },
    bandeira,
    nome,
  };
}

export const cenas: SceneTable = {
  cota: bare('CIRCUIT OF THE AMERICAS', 'US', '#BF0A30'),
  interlagos: bare('INTERLAGOS', 'BR', '#1F9D4A'),
  spa: bare('SPA-FRANCORCHAMPS', 'BE', '#C8102E'),
  silverstone: bare('SILVERSTONE', 'GB', '#012169'),
  zandvoort: bare('ZANDVOORT', 'NL', '#F36C21'),
  monza: bare('MONZA', 'IT', '#008C45'),
  'yas-marina': bare('YAS MARINA', 'AE', '#00732F'),
  imola: bare('IMOLA', 'IT', '#008C45'),
};
