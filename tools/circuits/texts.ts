// Credits and notes of a record.

import type { Design } from './plan.ts';

/** @param heightCredits of the map data; without them the lap was drawn by hand */
export function texts(design: Design, heightCredits?: string): { fontes: string[]; aproximado: string[] } {
  const { officialLength, radius, distance, note } = design;
  // A decimal comma, as the sentence is Portuguese: 5200.5 becomes "5200,5". officialLength goes
  // into the same sentence without this step.
  const length = String(design.comprimento).replace('.', ',');
  // Whether heightCredits is given decides two texts, the source and the remark on heights, so
  // both must tell the same story; an empty string counts as not given. Without an officialLength,
  // or with 0, the lap is stated plainly instead of as shortened. The 24 m, 4 m and 5 m are
  // written into the sentences, not read from the design: whoever changes SPACING in trace.ts has
  // to change the 5 here too.
  return {
    fontes: [
      heightCredits
        ? `Traçado: © OpenStreetMap contributors, Open Database License 1.0 (ODbL). Alturas: Mapzen terrain tiles; ${heightCredits} Gerado por tools/circuits.`
        : 'Traçado e alturas esboçados à mão, sem dados de mapa nem de relevo. Gerado por tools/circuits.',
    ],
    aproximado: [
      officialLength ? `Volta encurtada de ${officialLength} m para ${length} m: as retas encolhem.` : `Volta de ${length} m.`,
      design.sketch
        ? 'Ruas esboçadas no espírito do lugar; ordem e sentido das curvas aproximados.'
        : 'Cada reta guarda a direção real e cada curva o seu ângulo, com folga de poucos graus.',
      `Curvas com raio de pelo menos ${radius} m.`,
      `Trechos vizinhos a pelo menos ${distance} m um do outro, para caberem o asfalto de 24 m e os muros.`,
      'Curvatura suavizada com uma gaussiana de 4 m; pontos a cada 5 m.',
      heightCredits ? 'Alturas suavizadas e ajustadas à faixa do registro.' : 'Alturas inventadas, dentro da faixa do registro.',
      ...(note ? [note] : []),
    ],
  };
}
