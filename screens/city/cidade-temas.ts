// How each city presents itself: its circuit, its motto, its colours.

export interface CityTheme {
  /** Main and second colour. */
  c1: string;
  /**
   * `c1` has to be "#rrggbb", because `triple` cuts its channels out by position. `c2` is handed
   * to the styles as it is written.
   */
  c2: string;
  /** Country. */
  pais: string;
  /** The circuit. */
  tipo: string;
  /**
   * Stands as a quotation under the name on the card; when it is empty the quotation is left out.
   */
  frase: string;
  /** Motto. */
  lema: string;
  /** Coordinates. */
  geo: string;
}

/** One gold for all of them. */
const OURO = { c1: '#D5AA50', c2: '#F4D889' };

/**
 * The keys are track ids and needn't match the circuit described: `tokyo` holds Zandvoort, `seoul`
 * Monza. Renaming a key to fit its text would break the lookup. `themeOf` takes an entry whole and
 * never fills gaps from the track, so each one needs all its fields. The picker recolours the
 * screen only for ids found here. `OURO` is spread first, so a colour written after it in an entry
 * would win.
 */
export const dados: Readonly<Record<string, CityTheme>> = {
  'los-angeles': {
    ...OURO, pais: 'USA', tipo: 'COTA · AUSTIN, TEXAS',
    frase: 'Esses, a long back straight and a hairpin: Texas-sized speed.',
    lema: 'BIG SKY. FULL SEND.', geo: '30.1328° N · 97.6411° W',
  },
  'sao-paulo': {
    ...OURO, pais: 'BRA', tipo: 'INTERLAGOS · FAMOUS CORNERS · 1.1 KM',
    frase: '4.3 km run anticlockwise, with 40 m of climb from Junção to the pit straight.',
    lema: 'CONCRETE NEVER SLEEPS.', geo: '23.7036° S · 46.6997° W',
  },
  'new-york': {
    ...OURO, pais: 'BEL', tipo: 'SPA-FRANCORCHAMPS · ARDENNES',
    frase: 'Eau Rouge, Kemmel and Pouhon in the Ardennes forest.',
    lema: 'RAIN OR SHINE. FULL SEND.', geo: '50.4372° N · 5.9714° E',
  },
  london: {
    ...OURO, pais: 'UK', tipo: 'SILVERSTONE · BRITISH GP',
    frase: 'Copse, Maggotts and Becketts: fast, flowing and unforgiving.',
    lema: 'KEEP IT FLAT.', geo: '52.0786° N · 1.0169° W',
  },
  tokyo: {
    ...OURO, pais: 'NED', tipo: 'ZANDVOORT · DUNES',
    frase: 'Banked corners and dunes by the North Sea.',
    lema: 'SEND IT THROUGH THE DUNES.', geo: '52.3888° N · 4.5409° E',
  },
  seoul: {
    ...OURO, pais: 'ITA', tipo: 'MONZA · TEMPLE OF SPEED',
    frase: 'Long straights, tight chicanes and the Parabolica.',
    lema: 'SLIPSTREAM OR NOTHING.', geo: '45.6156° N · 9.2811° E',
  },
  'hong-kong': {
    ...OURO, pais: 'UAE', tipo: 'YAS MARINA · UNDER THE LIGHTS',
    frase: 'A marina circuit with hairpins and a hotel over the track.',
    lema: 'RACE UNDER THE LIGHTS.', geo: '24.4672° N · 54.6031° E',
  },
  ibiza: {
    ...OURO, pais: 'ITA', tipo: 'IMOLA · ENZO E DINO',
    frase: 'Tamburello, Tosa and Rivazza: classic corners and nothing forgiven.',
    lema: 'CLASSIC. UNFORGIVING.', geo: '44.3439° N · 11.7167° E',
  },
};
