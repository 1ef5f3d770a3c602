// The cast: six cats, each with a car of its own.

import type { CarLook } from './cars/car.ts';
import { byCar } from './cars/cars.ts';

export type { CarLook };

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

/** Who a driver is on a screen of its own. */
export interface DriverIdentity {
  /** Nickname and motto. */
  apelido: string;
  lema: string;
  traits: readonly [string, string, string];
  /** Colours: main, second, glow, and a dark one behind them. */
  cp: string;
  cs: string;
  cg: string;
  cd: string;
  /** What drifts through the driver's garage, and how much of it. */
  fx: 'gold' | 'blue' | 'scan' | 'smoke' | 'ember' | 'diamond';
  fx_n: number;
  /** The place of the garage's picture, as a share of its width, that narrow screens centre. */
  fx_foco: number;
}

/** When a driver speaks: hit, wiped out, having wiped out another. */
export type Moment = 'apanhou' | 'explodiu' | 'abateu';

interface Driver extends Omit<DriverDef, 'look'> {
  identity: DriverIdentity;
  /**
   * Where the cat stands in the title's painting, in percent: left edge, middle line, width and height; and how far its name
   * is lifted off the car of another.
   */
  painted: readonly [left: number, middle: number, width: number, height: number, lift?: number];
  /** The same in the painting for upright windows, in its units: left edge from the middle, upper edge, width and height. */
  paintedUpright: readonly [left: number, top: number, width: number, height: number];
  /** For lines without a recording: pitch in hertz and wave. */
  chirp: readonly [pitch: number, wave: 'sine' | 'square' | 'sawtooth' | 'triangle'];
  /** There are recordings of the lines, under assets/voz/. */
  recorded?: true;
  /** In English, the source of every translation. A line's place is the number of its recording, so new ones go to the end. */
  lines: Readonly<Record<Moment, readonly string[]>>;
  /** What the driver says when raising a stake, and the colour of the chips. */
  taunts: readonly string[];
  chips: string;
}

/** The order counts: the grid of computer drivers is drawn from it. */
export const CAST: readonly Driver[] = [
  {
    id: 'muzzo', name: 'MUZZO CAT', tag: 'BUY HIGH · PANIC SELL · REPEAT',
    car: 'revolto', color: '#FFC53D', accent: '#0A0A0F', skill: 0.96, aggression: 0.58, crown: true,
    bio: "Lost everything. Still trading. Still racing. Team Zero's number one.",
    face: {
      fur: '#C9A66B', furDark: '#8A6E3C', belly: '#E8D8B8', eye: '#39FF88',
      outfit: 'tracksuit', outfitA: '#111119', outfitB: '#FFC53D', shades: true, chain: '#FFC53D', hair: null, hat: null,
    },
    identity: {
      apelido: 'KING OF CHAOS', lema: 'THE ORIGINAL ZINKO', traits: ['ALL-ROUND', 'ADAPTIVE', 'HIGH RISK'],
      cp: '#FFBE21', cs: '#FF7A00', cg: 'rgba(255, 190, 33, 0.45)', cd: '#120C02', fx: 'gold', fx_n: 24, fx_foco: 0.36,
    },
    painted: [44.5, 38, 11, 34],
    paintedUpright: [-95, 655, 190, 260],
    chirp: [300, 'square'],
    lines: {
      apanhou: ['MY INSURANCE!', 'THAT PAINT WAS ON CREDIT!', 'WHO PAYS FOR THIS?', 'NOT THE DOORS! I RENT THE DOORS!'],
      explodiu: ['THERE GOES THE RENT!', 'BACK TO ZERO. AGAIN.', 'I JUST PAID THAT OFF!'],
      abateu: ['SEND THE BILL TO HIM!', 'FINALLY, A PROFIT!', 'BUY HIGH, CRASH LOW!'],
    },
    taunts: ['MUZZO BUT IN.', 'MIGHT WORK.', 'ALL IN, AS ALWAYS.'], chips: '#FFC53D',
  },
  {
    id: 'whale', name: 'WHALE CAT', tag: 'BIG MOVES · DEEPER PLAYS',
    car: 'phantom', color: '#31D0FF', accent: '#0E2A5C', skill: 0.96, aggression: 0.74, crown: false,
    bio: "It's not a car, it's a statement. Moves the chart by parking on you.",
    face: {
      fur: '#9AA6B4', furDark: '#5E6A7A', belly: '#D6DEE8', eye: '#FFC53D',
      outfit: 'suit', outfitA: '#1B2547', outfitB: '#2E3C6E', shades: true, chain: '#FFC53D', hair: null, hat: null,
    },
    identity: {
      apelido: 'THE HEAVYWEIGHT', lema: 'BIG MONEY. BIGGER MOVES.', traits: ['HEAVY', 'COMMANDING', 'UNSHAKEN'],
      cp: '#00D9FF', cs: '#2166FF', cg: 'rgba(0, 217, 255, 0.45)', cd: '#030A1C', fx: 'blue', fx_n: 14, fx_foco: 0.4,
    },
    painted: [10.5, 49, 10.5, 36],
    paintedUpright: [155, 480, 150, 190],
    chirp: [180, 'sawtooth'],
    lines: {
      apanhou: ['DO YOU KNOW WHO I AM?', 'I OWN THIS ROAD.', 'MY LAWYERS FELT THAT.'],
      explodiu: ['I WILL BUY THIS TRACK AND CLOSE IT.', 'I HAVE NINE MORE CARS.'],
      abateu: ['SMALL FISH.', 'I MOVED THE MARKET.', 'PARK SOMEWHERE ELSE.'],
    },
    taunts: ['THAT IS POCKET CHANGE.', 'I DO NOT EVEN FEEL IT.', 'RAISE OR LEAVE.'], chips: '#31D0FF',
  },
  {
    id: 'mev', name: 'MEV CAT', tag: 'BUILT BY ZINKOS · FOR EVERYONE',
    car: 'blade', color: '#28E9FF', accent: '#04202A', skill: 0.96, aggression: 0.66, crown: false,
    bio: 'Sees the block before it lands. Data never lies.',
    face: {
      fur: '#20242C', furDark: '#101318', belly: '#39424E', eye: '#28E9FF',
      outfit: 'techwear', outfitA: '#0D1117', outfitB: '#28E9FF', shades: false, chain: null, hair: null, hat: 'visor',
    },
    identity: {
      apelido: 'ALWAYS AHEAD', lema: 'BUILT DIFFERENT.', traits: ['TECH', 'PRECISION', 'PREDICTIVE'],
      cp: '#00E5FF', cs: '#006EFF', cg: 'rgba(0, 229, 255, 0.45)', cd: '#02111A', fx: 'scan', fx_n: 20, fx_foco: 0.4,
    },
    painted: [22, 49, 8.5, 40, 5],
    paintedUpright: [-300, 490, 150, 190],
    chirp: [620, 'square'], recorded: true,
    lines: {
      apanhou: ['ERROR 418', 'DAMAGE WITHIN TOLERANCE.', 'IMPACT LOGGED.'],
      explodiu: ['REBOOT REQUIRED.', 'UNEXPECTED END OF CAR.', 'SAVING STATE.'],
      abateu: ['SANDWICH SERVED', 'OPPONENT REMOVED.', 'I SAW THAT BEFORE YOU DID.'],
    },
    taunts: ['I RAN THE NUMBERS. YOU LOSE.', 'FAVOURABLE ODDS.', 'RAISING THE BLOCK.'], chips: '#28E9FF',
  },
  {
    id: 'luna', name: 'NEON LUNA', tag: 'BEAUTY FUELS CHAOS',
    car: 'vice', color: '#C13BFF', accent: '#FF2BD1', skill: 0.96, aggression: 0.88, crown: false,
    bio: 'Good cats, bad decisions. Takes the inside line and your paint.',
    face: {
      fur: '#B98A6A', furDark: '#7E5940', belly: '#E5C8AE', eye: '#FF2BD1',
      outfit: 'harness', outfitA: '#7A1AA8', outfitB: '#FF2BD1', shades: false, chain: '#FF2BD1', hair: '#3A1518', hat: null,
    },
    identity: {
      apelido: 'QUEEN OF THE NIGHT', lema: 'BEAUTY FUELS THE REVOLUTION.', traits: ['DRIFT', 'AGILE', 'STYLE'],
      cp: '#FF27D8', cs: '#8C2BFF', cg: 'rgba(255, 39, 216, 0.45)', cd: '#12031A', fx: 'smoke', fx_n: 18, fx_foco: 0.4,
    },
    painted: [31, 45, 11, 42],
    paintedUpright: [-265, 670, 165, 230],
    chirp: [520, 'triangle'],
    lines: {
      apanhou: ['NOT THE PAINT!', 'WATCH THE LASHES!', 'RUDE!'],
      explodiu: ['AND I STILL LOOK GREAT.', 'MY GOOD SIDE!'],
      abateu: ['BYE, DARLING', 'TOO SLOW, SWEETIE.', 'SMILE FOR THE CAMERA!'],
    },
    taunts: ['COWARDICE IS UGLY, LOVE.', 'LET US MAKE IT INTERESTING.', 'RAISE IT FOR ME.'], chips: '#FF2BD1',
  },
  {
    id: 'ronin', name: 'RAMEN RONIN', tag: 'DISCIPLINE FUELS LEGENDS',
    car: 'ronin', color: '#FF3B4E', accent: '#1A0508', skill: 0.96, aggression: 0.92, crown: false,
    bio: 'Ramen fuels legends. Cuts the pack open and walks away eating.',
    face: {
      fur: '#C2B49A', furDark: '#8A7A5E', belly: '#E4DAC6', eye: '#FF3B4E',
      outfit: 'ronin', outfitA: '#1C1218', outfitB: '#C31A2C', shades: false, chain: null, hair: null, hat: 'kasa',
    },
    identity: {
      apelido: 'THE STREET WARRIOR', lema: 'DISCIPLINE DRIVES DESTINY.', traits: ['BRAWLER', 'DISCIPLINED', 'RELENTLESS'],
      cp: '#FF334F', cs: '#9E001C', cg: 'rgba(255, 51, 79, 0.45)', cd: '#160207', fx: 'ember', fx_n: 22, fx_foco: 0.4,
    },
    painted: [73, 50, 13.5, 36],
    paintedUpright: [-85, 485, 170, 182],
    chirp: [240, 'sawtooth'],
    lines: {
      apanhou: ['IS THAT ALL?', 'A SCRATCH.', 'HMPF.'],
      explodiu: ['AN HONOURABLE END.', 'THE SOUP GETS COLD.'],
      abateu: ['ONE CUT.', 'SIT DOWN.', 'DINNER IS READY.'],
    },
    taunts: ['TOO LITTLE.', 'DOUBLE IT.', 'NO FEAR.'], chips: '#FF3B4E',
  },
  {
    id: 'paws', name: 'DIAMOND PAWS', tag: 'LUXURY BUILDS FREEDOM',
    car: 'aurum', color: '#F3E6C8', accent: '#FFC53D', skill: 0.96, aggression: 0.42, crown: false,
    bio: 'Down 94%, sleeping fine. Never sold, never lifted off the throttle.',
    face: {
      fur: '#EFE3CC', furDark: '#C4B396', belly: '#FFFFFF', eye: '#28E9FF',
      outfit: 'gown', outfitA: '#FFFFFF', outfitB: '#FFC53D', shades: false, chain: '#FFC53D', hair: '#E8C87A', hat: null,
    },
    identity: {
      apelido: 'HIGH SOCIETY', lema: 'ELEGANCE WINS EVERYWHERE.', traits: ['GRAND TOURER', 'ELEGANT', 'COMPOSED'],
      cp: '#FFF4CF', cs: '#D7A72C', cg: 'rgba(255, 236, 170, 0.45)', cd: '#120F08', fx: 'diamond', fx_n: 20, fx_foco: 0.4,
    },
    painted: [57.5, 42, 11, 36],
    paintedUpright: [95, 670, 165, 230],
    chirp: [660, 'sine'],
    lines: {
      apanhou: ['STILL, WITH CLASS', 'HOW VERY COMMON.', 'MIND THE DIAMONDS.'],
      explodiu: ['I NEVER SELL.', 'A TEMPORARY LOSS.'],
      abateu: ['AFTER ME, PLEASE.', 'NOTHING PERSONAL, DEAR.', 'CHARMED, I AM SURE.'],
    },
    taunts: ['WITH RESPECT: RAISE.', 'THAT IS A TIP.', 'ELEGANCE COSTS.'], chips: '#FFF0C8',
  },
];

const LOOKS = byCar((car) => car.look);

/** The published table: the cast without its voices, in the colours of its cars. */
export const DRIVERS: readonly DriverDef[] = CAST.map(({ id, name, tag, car, color, accent, skill, aggression, crown, bio, face }) => ({
  id, name, tag, car, color, accent, skill, aggression, crown, bio, look: LOOKS[car]!, face,
}));
