// The fifteen circuits: their names, and how each lap is laid out.

export interface Layout {
  nome: string;
  cidade: string;
  tipo: 'permanent' | 'rua';
  real?: boolean;
  /** Metres along the source line where a bend begins and ends; degrees that lean the straight after it to the left. */
  bends?: [from: number, to: number, lean?: number][];
  /** Instead of bends: a lap drawn by hand, the start line and then the corners, in metres. */
  sketch?: [east: number, north: number][];
  /** Metres along the source line of the stored start line. */
  line?: number;
  /** Number of the bend that follows the start line once it has moved. */
  at?: number;
  /** Degrees that the straight with the moved start line runs at. */
  heading?: number;
  /** Sines, in radians, by which the road sways around a start that the game straightens. */
  sway?: number[];
  /** Number of exactly equal intervals from three before the moved start line on. */
  ruler?: number;
  /** Name, place (7.5 is the middle of bend 7) and, where it is settled, the lap fraction. */
  curvas: [nome: string, place: number | null, s?: number][];
  /** Heights of single samples. */
  heights?: Record<number, number>;
  note?: string;
}

export const LAYOUTS: Record<string, Layout> = {
  interlagos: {
    nome: 'Autódromo de Interlagos', cidade: 'São Paulo', tipo: 'permanent',
    bends: [[234, 370], [390, 460], [460, 740], [1330, 1438], [1500, 1652], [1950, 2170], [2242, 2362], [2362, 2520], [2576, 2644],
      [2670, 2786], [2842, 3038], [3190, 3276], [3334, 3386], [3546, 3698], [3900, 4150]],
    curvas: [['S da Largada', 0, 0.0336], ['Curva do Sol', 2], ['Reta Oposta', 2.99, 0.1851], ['Descida do Lago', 3], ['Ferradura', 5],
      ['Laranjinha', 6], ['S do Laranja', 6.9], ['Pinheirinho', 7.55], ['Bico de Pato', 9], ['Mergulho', 10, 0.6711], ['Junção', 11],
      ['Café', 12], ['Subida dos Boxes', 13], ['Reta dos Boxes', 14]],
    heights: { 125: -0.75, 126: -0.6, 127: -0.31 },
  },
  monza: {
    nome: 'Autodromo Nazionale di Monza', cidade: 'Monza', tipo: 'permanent', real: true,
    at: 12,
    bends: [[596, 639], [639, 695], [760, 860], [965, 1424], [1812, 1859], [1859, 1905], [2176, 2324], [2540, 2604],
      [2926, 3040], [3618, 3675], [3680, 3811], [3811, 3870], [4802, 5424]],
    curvas: [['Rettifilo', null, 0], ['Variante del Rettifilo', 0], ['Curva Grande', 3, 0.2291], ['Roggia', 4], ['Lesmo', 6],
      ['Serraglio', 8, 0.555], ['Variante del Bosco', 9], ['Parabolica', 12]],
  },
  spa: {
    nome: 'Circuit de Spa-Francorchamps', cidade: 'Stavelot', tipo: 'permanent', real: true,
    at: 1,
    sway: [0.0324, -0.0538, -0.0944, 0.0097, -0.0041, -0.0004],
    bends: [[212, 284], [888, 936, 14], [954, 1088], [1108, 1170], [1440, 1505], [2238, 2319], [2319, 2400], [2466, 2554],
      [2830, 3012], [3112, 3204], [3622, 4004], [4294, 4457], [4457, 4594], [4762, 4864], [4960, 5108], [5152, 5480],
      [5662, 5838], [5993, 6109], [6575, 6634], [6634, 6699]],
    curvas: [['La Source', 0, 0.0711], ['Eau Rouge', 1, 0.1978], ['Kemmel', 4, 0.2817], ['Les Combes', 5, 0.3367], ['Bruxelles', 8, 0.506],
      ['Pouhon', 10, 0.6009], ['Fagnes', 11, 0.6746], ['Blanchimont', 17, 0.8248]],
    heights: { 17: -3.9, 18: -5, 19: -6.03, 20: -7.2 },
  },
  silverstone: {
    nome: 'Silverstone Circuit', cidade: 'Silverstone', tipo: 'permanent', real: true,
    at: 14,
    bends: [[170, 398], [732, 842], [846, 924], [978, 1109], [1109, 1276], [1308, 1400], [2118, 2326], [2652, 2716], [2716, 2966],
      [3422, 3522], [3616, 3746], [3904, 3990], [4052, 4154], [4156, 4338], [4940, 5088], [5132, 5352], [5465, 5685]],
    curvas: [['Copse', 0, 0.0724], ['Maggotts', 1, 0.1142], ['Becketts', 3, 0.1628], ['Chapel', 5, 0.2101], ['Stowe', 6, 0.3305],
      ['Club', 8, 0.4547], ['Abbey', 9, 0.5559], ['Village', 11, 0.6303], ['Brooklands', 14, 0.7993], ['Luffield', 15, 0.8365]],
  },
  cota: {
    nome: 'Circuit of the Americas', cidade: 'Austin', tipo: 'permanent', real: true,
    bends: [[262, 382], [500, 660], [804, 884], [890, 982], [985, 1078], [1090, 1294], [1374, 1504], [1506, 1632], [1632, 1690],
      [1836, 1882], [2214, 2302], [3430, 3490], [3644, 3722], [3748, 3815], [3818, 4004], [4146, 4310], [4356, 4530],
      [4690, 4786], [4991, 5065]],
    curvas: [['Curva 1', 0], ['Esses', 2], ['Curva 6', 5, 0.2709], ['Curva 10', 9], ['Curva 11', 10], ['Curva 12', 11, 0.6013],
      ['Estádio', 12], ['Curva 19', 17]],
  },
  'yas-marina': {
    nome: 'Yas Marina Circuit', cidade: 'Abu Dhabi', tipo: 'permanent', real: true,
    line: 3300,
    note: 'Sentido horário, contrário ao das corridas reais; a largada fica na reta mais longa.',
    bends: [[3908, 4040], [4280, 4402], [4472, 4684], [4736, 4814], [4976, 5060], [258, 368], [480, 578], [720, 846], [888, 962],
      [1016, 1064], [1142, 1204], [1288, 1334], [1508, 1790], [2456, 2562], [2672, 2725], [2732, 2790]],
    curvas: [['Curva 1', 0], ['Curva 5', 4, 0.3075], ['Curva 7', 6], ['Hotel', 9, 0.5316], ['Reta oposta', 12.99], ['Grampo', 14],
      ['Retorno', 15.5]],
  },
  imola: {
    nome: 'Autodromo di Imola', cidade: 'Imola', tipo: 'permanent', real: true,
    sway: [0.0386, -0.0549, -0.1135, 0.0089, -0.0030, -0.0043],
    bends: [[662, 719], [724, 788], [852, 918], [1300, 1348], [1384, 1446], [1640, 1776], [2064, 2170], [2286, 2560], [2708, 2758],
      [2822, 2880], [2890, 2934], [3328, 3369], [3369, 3412], [4102, 4172], [4226, 4306], [4552, 4654]],
    curvas: [['Tamburello', 0], ['Variante del Fiume', 3], ['Tosa', 5, 0.3125], ['Piratella', 7], ['Acque Minerali', 8],
      ['Variante Alta', 11, 0.6009], ['Rivazza', 13]],
  },
  zandvoort: {
    nome: 'Circuit Zandvoort', cidade: 'Zandvoort', tipo: 'permanent', real: true,
    bends: [[372, 524], [608, 708], [738, 814], [856, 990], [1080, 1204], [1260, 1408], [1448, 1558], [1650, 1888], [2074, 2437],
      [2437, 2664], [3146, 3195], [3195, 3312], [3534, 3648], [3706, 3976]],
    curvas: [['Strandbocht', 0], ['Duinbocht', 1], ['Heuvelbocht', 3, 0.2273], ['Slingerbocht', 5], ['Scheivlak', 7],
      ['Mastersbocht', 8, 0.5502], ['Achterbocht', 10], ['Zeebocht', 12]],
  },

  // Street circuits. Nothing in the game reads them. They are sketched by hand: the start
  // line, then the corners, as [east, north] in metres. long-beach follows its raw line,
  // with the streets that run side by side moved apart.
  'long-beach': {
    nome: 'Long Beach Street Circuit', cidade: 'Long Beach', tipo: 'rua', real: true,
    sway: [0.0156, -0.0187, -0.0469, -0.0001, 0.0002, 0.0007],
    sketch: [[0, 0], [-67, -21], [-244, 63], [-223, 109], [-126, 67], [-122, 143], [50, 143], [55, 80], [105, 71], [101, 25]],
    curvas: [['Reta da Shoreline', null, 0], ['Curva 1', 1], ['Fonte', 2], ['Pine Avenue', 3], ['Seaside Way', 4, 0.5852], ['Infield', 5, 0.7568], ['Grampo', 7]],
  },
  'red-hook': {
    nome: 'Brooklyn Street Circuit (Red Hook)', cidade: 'Nova York', tipo: 'rua', real: true,
    at: 5,
    sketch: [[0, 0], [185, 0], [185, 95], [85, 95], [70, 190], [-80, 190], [-80, 0]],
    curvas: [['Rua do Píer', null, 0], ['Pioneer', 0, 0.221], ['Rua do Canal', 2, 0.4467], ['Verona', 3], ['Doca Seca', 4], ['Retorno do Cais', 5]],
  },
  'excel-london': {
    nome: 'ExCeL London Circuit', cidade: 'Londres', tipo: 'rua', real: true,
    at: 2, heading: -87.938, ruler: 24,
    sketch: [[0, 0], [200, 0], [200, -80], [-150, -80], [-150, -25], [-95, -25], [-50, 0]],
    curvas: [['North Lorryway', null, 0], ['Rampa Leste', 0, 0.263], ['Cais da doca', null, 0.5762], ['West Ramp', 2]],
  },
  'tokyo-big-sight': {
    nome: 'Tokyo Street Circuit (Big Sight)', cidade: 'Tóquio', tipo: 'rua', real: true,
    at: 5,
    sketch: [[0, 0], [150, 0], [150, -110], [60, -110], [60, -200], [-70, -200], [-110, -100], [-70, 0]],
    curvas: [['Avenida', null, 0], ['Portão Leste', 0], ['Halls do Leste', 2, 0.4832], ['Doca', 4, 0.7053], ['Retorno Sul', 6]],
  },
  jamsil: {
    nome: 'Seoul Street Circuit (Jamsil)', cidade: 'Seul', tipo: 'rua', real: true,
    at: 2,
    sketch: [[0, 0], [130, 0], [130, -110], [-30, -170], [-140, -120], [-110, -55], [-150, 0]],
    curvas: [['Reta Leste', null, 0], ['Curva do Metrô', 0], ['Olympic-ro', 1, 0.2622], ['Rotatória', 2], ['Diagonal', 3, 0.6621], ['Estádio', 4]],
  },
  'hong-kong-central': {
    nome: 'Hong Kong Central Harbourfront Circuit', cidade: 'Hong Kong', tipo: 'rua', real: true,
    sketch: [[0, 0], [110, 0], [160, -60], [160, -150], [60, -150], [20, -90], [-70, -90], [-130, -60], [-90, 0]],
    curvas: [['Lung Wo Road', null, 0], ['Man Yiu Street', 0], ['Rotatória do Cais', 2, 0.3647], ['Orla', 4], ['Yiu Sing', 6, 0.7093], ['Retorno', 7]],
  },
  ibiza: {
    nome: "Circuit d'Eivissa (fictício)", cidade: 'Ibiza', tipo: 'rua', real: false,
    at: 5,
    sketch: [[0, 0], [100, 0], [100, 90], [20, 110], [10, 190], [-110, 180], [-110, 0]],
    curvas: [['Reta do Porto', 0], ['Avenida do Mar', 1], ['Santa Eulària', 3, 0.3863], ['Passeio', 5, 0.7812], ['Carrer de Madrid', 5.99]],
  },
};
