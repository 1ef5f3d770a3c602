// The cast: six cats, each with a car of its own.

export interface CarLook {
  /** Body shape of the car that is drawn while its art has not arrived. */
  style: 'hyper' | 'limo' | 'wedge' | 'muscle' | 'gt';
  body: string;
  body2: string;
  trim: string;
  glass: string;
  neon: string;
  rim: string;
}

export interface DriverFace {
  fur: string;
  furDark: string;
  belly: string;
  eye: string;
  outfit: 'tracksuit' | 'suit' | 'techwear' | 'harness' | 'ronin' | 'gown';
  outfitA: string;
  outfitB: string;
  shades: boolean;
  chain: string | null;
  hair: string | null;
  hat: 'visor' | 'kasa' | null;
}

export interface DriverDef {
  id: string;
  name: string;
  tag: string;
  /** Key of the car table. */
  car: string;
  color: string;
  accent: string;
  /** 0 to 1: how well the computer drives this cat's car. */
  skill: number;
  aggression: number;
  crown: boolean;
  bio: string;
  look: CarLook;
  face: DriverFace;
}

/** The order counts: the grid of computer drivers is drawn from it. */
export const DRIVERS: readonly DriverDef[] = [
  {
    id: 'muzzo', name: 'MUZZO CAT', tag: 'BUY HIGH · PANIC SELL · REPEAT',
    car: 'revolto', color: '#FFC53D', accent: '#0A0A0F', skill: 0.96, aggression: 0.58, crown: true,
    bio: "Lost everything. Still trading. Still racing. Team Zero's number one.",
    look: { style: 'hyper', body: '#111119', body2: '#1E1E2A', trim: '#FFC53D', glass: '#2A2A3C', neon: '#FFC53D', rim: '#FFE9A8' },
    face: {
      fur: '#C9A66B', furDark: '#8A6E3C', belly: '#E8D8B8', eye: '#39FF88',
      outfit: 'tracksuit', outfitA: '#111119', outfitB: '#FFC53D', shades: true, chain: '#FFC53D', hair: null, hat: null,
    },
  },
  {
    id: 'whale', name: 'WHALE CAT', tag: 'BIG MOVES · DEEPER PLAYS',
    car: 'phantom', color: '#31D0FF', accent: '#0E2A5C', skill: 0.96, aggression: 0.74, crown: false,
    bio: "It's not a car, it's a statement. Moves the chart by parking on you.",
    look: { style: 'limo', body: '#111C42', body2: '#1B2A60', trim: '#29C9F5', glass: '#0A1228', neon: '#31D0FF', rim: '#BFEFFF' },
    face: {
      fur: '#9AA6B4', furDark: '#5E6A7A', belly: '#D6DEE8', eye: '#FFC53D',
      outfit: 'suit', outfitA: '#1B2547', outfitB: '#2E3C6E', shades: true, chain: '#FFC53D', hair: null, hat: null,
    },
  },
  {
    id: 'mev', name: 'MEV CAT', tag: 'BUILT BY ZINKOS · FOR EVERYONE',
    car: 'blade', color: '#28E9FF', accent: '#04202A', skill: 0.96, aggression: 0.66, crown: false,
    bio: 'Sees the block before it lands. Data never lies.',
    look: { style: 'wedge', body: '#0B1116', body2: '#132029', trim: '#28E9FF', glass: '#0A2530', neon: '#28E9FF', rim: '#B4F6FF' },
    face: {
      fur: '#20242C', furDark: '#101318', belly: '#39424E', eye: '#28E9FF',
      outfit: 'techwear', outfitA: '#0D1117', outfitB: '#28E9FF', shades: false, chain: null, hair: null, hat: 'visor',
    },
  },
  {
    id: 'luna', name: 'NEON LUNA', tag: 'BEAUTY FUELS CHAOS',
    car: 'vice', color: '#C13BFF', accent: '#FF2BD1', skill: 0.96, aggression: 0.88, crown: false,
    bio: 'Good cats, bad decisions. Takes the inside line and your paint.',
    look: { style: 'hyper', body: '#4A1170', body2: '#6B1AA0', trim: '#FF2BD1', glass: '#2A0A44', neon: '#FF2BD1', rim: '#FFB2F0' },
    face: {
      fur: '#B98A6A', furDark: '#7E5940', belly: '#E5C8AE', eye: '#FF2BD1',
      outfit: 'harness', outfitA: '#7A1AA8', outfitB: '#FF2BD1', shades: false, chain: '#FF2BD1', hair: '#3A1518', hat: null,
    },
  },
  {
    id: 'ronin', name: 'RAMEN RONIN', tag: 'DISCIPLINE FUELS LEGENDS',
    car: 'ronin', color: '#FF3B4E', accent: '#1A0508', skill: 0.96, aggression: 0.92, crown: false,
    bio: 'Ramen fuels legends. Cuts the pack open and walks away eating.',
    look: { style: 'muscle', body: '#8E1220', body2: '#C31A2C', trim: '#151018', glass: '#2A0C12', neon: '#FF3B4E', rim: '#FFA9B2' },
    face: {
      fur: '#C2B49A', furDark: '#8A7A5E', belly: '#E4DAC6', eye: '#FF3B4E',
      outfit: 'ronin', outfitA: '#1C1218', outfitB: '#C31A2C', shades: false, chain: null, hair: null, hat: 'kasa',
    },
  },
  {
    id: 'paws', name: 'DIAMOND PAWS', tag: 'LUXURY BUILDS FREEDOM',
    car: 'aurum', color: '#F3E6C8', accent: '#FFC53D', skill: 0.96, aggression: 0.42, crown: false,
    bio: 'Down 94%, sleeping fine. Never sold, never lifted off the throttle.',
    look: { style: 'gt', body: '#E8E2D2', body2: '#FFFFFF', trim: '#FFC53D', glass: '#3A3A46', neon: '#FFC53D', rim: '#FFF6D8' },
    face: {
      fur: '#EFE3CC', furDark: '#C4B396', belly: '#FFFFFF', eye: '#28E9FF',
      outfit: 'gown', outfitA: '#FFFFFF', outfitB: '#FFC53D', shades: false, chain: '#FFC53D', hair: '#E8C87A', hat: null,
    },
  },
];
