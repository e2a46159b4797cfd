import { parseArgs } from 'node:util';
import { simulateService, type SimulatedService } from '../soak/day';
import { MACHINES, type Make } from '../soak/fiscal/machines';
import { simulateFiscalMonth } from '../soak/fiscal-month';
import { simulateGuests } from '../soak/guests/guest-evening';
import { HOUR } from '../soak/clockwork/timeline';
import { harass } from '../soak/hostile/harass';
import { simulateMonth } from '../soak/month';
import { simulateWeek } from '../soak/technician/week';
import { ALL_TROUBLES, type Trouble } from '../soak/troubles/troubles';

// Plays days in a simulated house, one seed after the other until the time is up or something ends badly. `--seed` plays the
// same one again, and tells all that happened on its last day. `--with clocks,disks` chooses the troubles of an evening or a
// month: the luck with each stays the same, so that whatever goes wrong can be narrowed down.

const COMPARED = `Ogni sera si confrontano conti, incassi, scontrini, chiusure, addebiti, ore, note, foto e risposte di casse, palmari,
telefoni e cloud, con la carta delle stampanti fiscali e della cucina e con i terminali delle carte. Non si confrontano
preconti, copie di cortesia, punti, gift card, prenotazioni, chiamate e lo schermo del cliente.
`;

interface Play {
  /** What one seed is. */
  name: string;
  /** What is true after one that ended well. */
  promise: string;
  play(seed: number): Promise<Pick<SimulatedService, 'problems'> & Partial<SimulatedService>>;
}

const { values } = parseArgs({
  options: {
    minutes: { type: 'string', default: '1' },
    seed: { type: 'string' },
    month: { type: 'boolean' },
    week: { type: 'boolean' },
    guests: { type: 'boolean' },
    hostile: { type: 'boolean' },
    printer: { type: 'string' },
    with: { type: 'string' },
  },
});

const known = <Name extends string>(option: string, name: string, names: readonly Name[]): Name => {
  if (!names.includes(name as Name)) throw new Error(`--${option}: ${names.join(', ')}`);
  return name as Name;
};
const troubles = values.with?.split(',').map((name) => known<Trouble>('with', name, ALL_TROUBLES));

const tellEvening = (day: string) => console.log(`${day}: tutto torna`);

const PLAYS = {
  /** Some hours in a house with bad lines. */
  evening: {
    name: 'Serata',
    promise: 'casse, stampanti, terminali e cloud dicono lo stesso',
    play: (seed) => simulateService(seed, { troubles }),
  },
  /** Thirty evenings in which everything happens at once. */
  month: {
    name: 'Mese',
    promise: 'ogni sera chiusa al centesimo',
    play: (seed) => simulateMonth(seed, { ...(troubles && { troubles }), onEvening: tellEvening }),
  },
  /** Four people and their field work. */
  week: {
    name: 'Settimana',
    promise: 'tutto quello che è stato fatto è in ufficio, una volta',
    async play(seed) {
      const week = await simulateWeek(seed);
      console.log(`Ore non dette perché un collega aveva già chiuso: ${(week.closedBeforeToldMs / HOUR).toFixed(1)}`);
      return week;
    },
  },
  guests: {
    name: 'Serata con gli ospiti',
    promise: 'ognuno ha pagato quello che ha avuto, una volta',
    play: (seed) => simulateGuests(seed),
  },
  /** Strangers and broken devices talk to all that listens on a till. */
  hostile: {
    name: 'Giro di disturbatori',
    promise: 'nessuna cassa si è fermata o ha scritto qualcosa',
    play: async (seed) => ({ problems: await harass(seed, 60) }),
  },
} satisfies Record<string, Play>;

/** A month whose fiscal documents are all that matters. */
const monthOn = (make: Make): Play => ({
  name: `Mese su ${make}`,
  promise: 'ogni sera gli stessi documenti su stampante, cassa e cloud',
  play: (seed) => simulateFiscalMonth(make, seed),
});

function chosenPlays(): Play[] {
  const makes = Object.keys(MACHINES) as Make[];
  if (values.printer === 'all') return makes.map(monthOn);
  if (values.printer !== undefined) return [monthOn(known('printer', values.printer, makes))];
  const name = (['month', 'week', 'guests', 'hostile'] as const).find((option) => values[option]);
  return [PLAYS[name ?? 'evening']];
}

/** Answers whether it ended well. */
async function plays({ name, promise, play }: Play, seed: number): Promise<boolean> {
  const { problems, journal = () => [] } = await play(seed);
  const isGood = problems.length === 0;
  if (!isGood || values.seed !== undefined) console.log(journal().join('\n'));
  for (const problem of problems) console.error(problem);
  if (isGood) console.log(`${name} ${seed}: ${promise}.`);
  else console.error(`\n${name} ${seed}: finita male. Per rivederla, lo stesso comando con --seed ${seed}`);
  return isGood;
}

if (values.month) console.log(COMPARED);
const end = performance.now() + Number(values.minutes) * 60_000;
let seed = Number(values.seed ?? Date.now() % 1_000_000_000);
let isGood = true;
do {
  for (const play of chosenPlays()) isGood &&= await plays(play, seed);
  seed += 1;
} while (isGood && values.seed === undefined && performance.now() < end);
process.exitCode = isGood ? 0 : 1;
