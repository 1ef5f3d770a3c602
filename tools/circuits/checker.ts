// Holds the stored circuit records against their targets.

import { readFileSync } from 'node:fs';
import type { CircuitDef, Point } from '../../content/circuitos.ts';
import { giraEixo } from '../../content/rotation.ts';
import { giraLargada } from '../../content/start-line.ts';
import { Track } from '../../sim/track.ts';
import { intervals, leastDistance, leastRadius, lineLength, startBends, winding } from './measure.ts';
import { MOVED, STORED, TARGETS, type Target, type Told } from './targets.ts';

/**
 * Value and target are text for the printout. In within(), met is decided on the unrounded number,
 * so a value can print as equal to its limit and still miss it.
 */
interface Finding {
  circuit: string;
  what: string;
  value: string;
  target: string;
  met: boolean;
}

/**
 * Names in the order in which a record must hold them: check() joins the record's keys and
 * compares the whole string, so a field out of place fails like an absent one.
 */
const FIELDS =
  'id nome cidade pais tipo real sentido comprimentoOficial comprimento fontes aproximado control elev curvas setores';

export const recordFile = (id: string): string => `content/circuits/${id}/line.json`;

export const readRecord = (id: string): CircuitDef => JSON.parse(readFileSync(recordFile(id), 'utf8'));

/** A copy of a record as the game races on it. */
export function loaded(record: CircuitDef): CircuitDef {
  // Both steps below leave their results in this table. The clone keeps them off the caller's
  // record, whose stored points check() goes on measuring after loading.
  const circuits = { [record.id]: structuredClone(record) };
  giraLargada(circuits);
  giraEixo(circuits);
  return circuits[record.id]!;
}

/** The centreline that cars follow. */
export const centreline = (control: Point[]): Point[] => Track.resample(Track.catmullClosed(control, 3), 3);

export const checkCircuits = (): Finding[] => Object.keys(TARGETS).flatMap((id) => check(id, readRecord(id), TARGETS[id]!));

function check(id: string, record: CircuitDef, target: Target): Finding[] {
  const findings: Finding[] = [];
  // Comparing JSON text lets arrays and objects match by content, but key order counts: the first
  // point must be x, then z. Two undefined values match as well, which suits optional fields.
  const equal = (what: string, value: unknown, wanted: unknown): void => {
    const [is, should] = [JSON.stringify(value), JSON.stringify(wanted)];
    findings.push({ circuit: id, what, value: is, target: should, met: is === should });
  };
  // Both limits are inclusive, NaN misses, and without a high only the lower limit binds.
  const within = (what: string, value: number, low: number, high = Infinity): void => {
    const met = value >= low && value <= high;
    findings.push({ circuit: id, what, value: value.toFixed(3), target: `${low} to ${high}`, met });
  };
  // Compares just the beginning of each list, as far as the wanted one reaches: three wanted
  // heights check the first three samples. A circuit with nothing told adds no finding.
  const told = (what: string, { control, elev, curvas, setores }: CircuitDef, wanted: Told = {}): void => {
    const values = { elev, setores, control: control.map((p) => [p.x, p.z]), curvas: curvas.map((corner) => corner.s) };
    for (const [field, list] of Object.entries(wanted)) {
      equal(`${what} ${field}`, values[field as keyof Told].slice(0, list.length), list);
    }
  };

  const { control, elev, curvas, setores, comprimento } = record;
  equal('fields', Object.keys(record).join(' '), id === 'interlagos' ? FIELDS.replace('real ', '') : FIELDS);
  equal('id, country', [record.id, record.pais], [id, target.pais]);
  equal('official length', record.comprimentoOficial, target.officialLength);
  // A negative winding means clockwise, so the stored word and the drawn direction are checked
  // together.
  equal('direction', [record.sentido, winding(control) < 0], [target.sentido, target.sentido === 'horario']);

  const gaps = intervals(control);
  // The last interval leads back to the first point and has its own target, so it must be taken
  // off before the shortest and longest are sought.
  const closing = gaps.pop()!;
  equal('points, the first', [control.length, control[0]], [target.points, { x: 0, z: 0 }]);
  within('shortest interval', Math.min(...gaps), 4.94, 5.02);
  within('longest interval', Math.max(...gaps), 4.94, 5.02);
  within('closing interval', Math.abs(closing - target.closing), 0, 0.05);
  equal('lap length', comprimento, target.comprimento);
  within('lap length less the curve', comprimento - lineLength(Track.catmullClosed(control, 50)), -0.5, 0.5);
  within('lap length less the polygon', comprimento - lineLength(control), 0.2, 2.2);

  const corners = curvas.map((corner) => corner.s);
  equal('heights', [elev.length, elev[0], Math.min(...elev), Math.max(...elev)], [128, 0, ...target.elev]);
  equal('corners', corners.length, target.corners);
  // Differences between neighbours also prove the order: a corner listed too early gives a
  // negative one. The step from the last corner over the line is not measured.
  within('corners apart', Math.min(...corners.slice(1).map((s, i) => s - corners[i]!)), 0.026);
  equal('sectors', setores, target.setores);
  equal('sectors on corners', setores.slice(1).every((s) => corners.includes(s)), true);
  told('stored', record, STORED[id]);

  const race = loaded(record);
  equal('start', race.largadaF, target.start / target.points);
  equal('bend at the start', race.largadaDesvio, target.bend);
  equal('start straightened', race.largadaReta ?? false, target.straightened);
  told('moved', race, MOVED[id]);
  if (race.giro) {
    // Measured on the stored points, where target.start is still the index of the chosen start. If
    // that start bends by 0.010, every other place must reach 0.0107.
    const bends = startBends(control, comprimento);
    const next = Math.min(...bends.filter((_, i) => i !== target.start));
    within('next best start, times worse', next / bends[target.start]!, 1.07);
    const [a, b] = race.control as [Point, Point];
    // The first interval must head equally towards minus x and minus z, which atan2 gives as -135
    // degrees; adding 135 makes the ideal 0.
    within('degrees off the way up the screen', (Math.atan2(b.z - a.z, b.x - a.x) * 180) / Math.PI + 135, -0.13, 0.13);
  }

  const road = centreline(race.control);
  within('least radius', leastRadius(race.control), target.radius);
  within('least distance between stretches', leastDistance(road, 120), target.distance);
  within('least distance 75 to 120 m on', leastDistance(road, 75, 120), 34);
  return findings;
}
