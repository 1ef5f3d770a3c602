// Who advertises beside the road.

export interface AdBrand {
  /** Key of the rotation, and name of the brand's picture. */
  k: string;
  t: string;
  bg: string;
  fg: string;
  ac: string;
  ac2?: string;
  /** Its size stands for the one that the painter sets. */
  fonte: string;
  /** Letter spacing as a share of the font size. */
  esp: number;
  emb: 'coroa' | 'escudo' | 'sol' | 'faixas' | 'octogono' | 'hexa';
  lay: 'diag' | 'dupla' | 'topo';
}

/** Setting: the web name, in capitals, of the site where the token is launched. */
const LAUNCHPAD = 'LAUNCHPAD';

const F1 = "italic 900 1px 'Arial Black', Arial, sans-serif";
const F2 = "900 1px 'Arial Black', Arial, sans-serif";
const F3 = 'bold 1px Arial, Helvetica, sans-serif';

const MARCAS: readonly AdBrand[] = [
  { k: 'muzzo', t: 'MUZZO', bg: '#150A24', fg: '#FFC53D', ac: '#FF2BD1', fonte: F1, esp: 0.04, emb: 'faixas', lay: 'diag' },
  { k: 'binance', t: 'BINANCE', bg: '#0E0E10', fg: '#F3BA2F', ac: '#F3BA2F', fonte: F2, esp: 0.08, emb: 'coroa', lay: 'dupla' },
  { k: 'solana', t: 'SOLANA', bg: '#1A0B3A', fg: '#9BF0D0', ac: '#9945FF', ac2: '#19FB9B', fonte: F1, esp: 0.06, emb: 'sol', lay: 'diag' },
  { k: 'eth', t: 'ETHEREUM', bg: '#101A33', fg: '#E6ECFF', ac: '#6F8CFF', fonte: F3, esp: 0.14, emb: 'hexa', lay: 'topo' },
  { k: 'bitcoin', t: 'BITCOIN', bg: '#16110A', fg: '#F7931A', ac: '#F7931A', fonte: F2, esp: 0.06, emb: 'octogono', lay: 'dupla' },
  { k: 'doge', t: 'DOGECOIN', bg: '#14100A', fg: '#F3C13A', ac: '#F3C13A', fonte: F1, esp: 0.05, emb: 'sol', lay: 'diag' },
  { k: 'doge2', t: 'DOGECOIN', bg: '#14100A', fg: '#F3C13A', ac: '#FFFFFF', fonte: F1, esp: 0.05, emb: 'sol', lay: 'topo' },
  { k: 'shiba', t: 'SHIBA INU', bg: '#1A0808', fg: '#FFFFFF', ac: '#FF3B30', fonte: F1, esp: 0.04, emb: 'escudo', lay: 'dupla' },
  { k: 'pepe', t: 'PEPE', bg: '#08150B', fg: '#FFFFFF', ac: '#39FF14', fonte: F1, esp: 0.08, emb: 'hexa', lay: 'diag' },
  { k: 'launchpad', t: LAUNCHPAD, bg: '#07120A', fg: '#FFFFFF', ac: '#39FF14', fonte: F1, esp: 0.04, emb: 'octogono', lay: 'diag' },
  { k: 'memecore', t: 'MEMECORE', bg: '#12100A', fg: '#FFFFFF', ac: '#FFD60A', fonte: F1, esp: 0.04, emb: 'faixas', lay: 'dupla' },
];
const ORDEM = [
  'muzzo', 'binance', 'doge', 'solana', 'pepe', 'muzzo', 'eth', 'shiba', 'bitcoin', 'launchpad', 'muzzo', 'memecore', 'doge2',
] as const;

/** The store build shows no outside brand. */
const STORE_BRANDS: readonly AdBrand[] = [
  { k: 'znk', t: 'ZINKO VIREZ OVIV', bg: '#150A24', fg: '#FFC53D', ac: '#FF2BD1', fonte: F1, esp: 0.05, emb: 'faixas', lay: 'diag' },
  { k: 'crown', t: 'CROWN MOTORS', bg: '#0E0E10', fg: '#F3BA2F', ac: '#F3BA2F', fonte: F1, esp: 0.05, emb: 'coroa', lay: 'dupla' },
  { k: 'volt', t: 'VOLT ENERGY', bg: '#14100A', fg: '#F3C13A', ac: '#F3C13A', fonte: F1, esp: 0.05, emb: 'sol', lay: 'topo' },
  { k: 'nitrocat', t: 'NITRO CAT', bg: '#0B1A2A', fg: '#9BF0FF', ac: '#28E9FF', fonte: F1, esp: 0.05, emb: 'sol', lay: 'diag' },
  { k: 'apex', t: 'APEX TYRES', bg: '#1A0808', fg: '#FFFFFF', ac: '#FF3B30', fonte: F1, esp: 0.05, emb: 'escudo', lay: 'dupla' },
  { k: 'turbo', t: 'TURBO OIL', bg: '#101A33', fg: '#E6ECFF', ac: '#6F8CFF', fonte: F1, esp: 0.05, emb: 'hexa', lay: 'topo' },
  { k: 'zero', t: 'ZERO GRIP', bg: '#12100A', fg: '#FFFFFF', ac: '#FFD60A', fonte: F1, esp: 0.05, emb: 'faixas', lay: 'dupla' },
  { k: 'hyper', t: 'HYPER FUEL', bg: '#08150B', fg: '#FFFFFF', ac: '#39FF14', fonte: F1, esp: 0.05, emb: 'octogono', lay: 'diag' },
];
const STORE_ORDER = [
  'znk', 'crown', 'volt', 'nitrocat', 'apex', 'znk', 'turbo', 'zero', 'hyper', 'nitrocat', 'znk', 'turbo', 'volt',
] as const;

interface BrandRotation {
  marcas: readonly AdBrand[];
  /** Keys in the order in which the boards take them. */
  ordem: readonly string[];
  /** Key of the brand on the big board. */
  featured: string;
}

export const brandRotation = (store: boolean): BrandRotation =>
  store
    ? { marcas: STORE_BRANDS, ordem: STORE_ORDER, featured: 'crown' }
    : { marcas: MARCAS, ordem: ORDEM, featured: 'binance' };
