// Who advertises beside the road.

export interface AdBrand {
  k: string;
  t: string;
  bg: string;
  fg: string;
  ac: string;
  ac2?: string;
  fonte: string;
  /** Letter spacing as a share of the font size. */
  esp: number;
  emb: 'coroa' | 'escudo' | 'sol' | 'faixas' | 'octogono' | 'hexa';
  lay: 'diag' | 'dupla' | 'topo';
}
