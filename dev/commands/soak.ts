import { parseArgs } from 'node:util';
import { simulateService } from '../soak/day';
import { MACHINES, type Make } from '../soak/fiscal/machines';
import { simulateFiscalMonth } from '../soak/fiscal-month';
import { harass } from '../soak/hostile/harass';
import { simulateMonth } from '../soak/month';
import { simulateWeek } from '../soak/technician/week';

// Serves one simulated evening after another until the time is up or one ends badly. `--seed` serves that one again and
// tells all that happened in it. `--month` serves thirty evenings in the same house; with `--seed` the same ones again.
// `--week` follows four people for a week of field work. `--hostile` lets strangers and broken devices talk to all that listens on a till.
// `--printer epson` serves a month whose fiscal documents are all that matters on that make, or on `all` of them.

const { values } = parseArgs({
  options: {
    minutes: { type: 'string', default: '1' },
    seed: { type: 'string' },
    month: { type: 'boolean', default: false },
    week: { type: 'boolean', default: false },
    printer: { type: 'string' },
    hostile: { type: 'boolean', default: false },
  },
});
const aSeed = () => Number(values.seed ?? Date.now() % 1_000_000_000);

function tellFailure(sentence: string, lines: readonly string[]): void {
  console.log(lines.join('\n'));
  console.error(`\n${sentence}`);
  process.exitCode = 1;
}

if (values.printer !== undefined) {
  const seed = aSeed();
  const makes = values.printer === 'all' ? Object.keys(MACHINES) : [values.printer];
  for (const make of makes) {
    if (!Object.hasOwn(MACHINES, make)) throw new Error(`--printer: ${Object.keys(MACHINES).join(', ')} o all`);
    const { documents, journal, problems } = await simulateFiscalMonth(make as Make, seed);
    if (problems.length > 0) {
      tellFailure(`Il mese ${seed} su ${make} è finito male.`, [...journal(), ...problems]);
      break;
    }
    console.log(`${make}, mese ${seed}: ${documents} documenti, ogni sera gli stessi su stampante, cassa e cloud.`);
  }
} else if (values.hostile) await hearStrangers();
else if (values.month) await serveMonth(aSeed());
else if (values.week) await workWeek(aSeed());
else if (values.seed !== undefined) {
  const { journal, problems } = await simulateService(Number(values.seed));
  console.log([...journal(), ...problems].join('\n'));
  process.exitCode = problems.length > 0 ? 1 : 0;
} else await serveEvenings();

async function hearStrangers(): Promise<void> {
  const end = performance.now() + Number(values.minutes) * 60_000;
  const first = aSeed();
  let seed = first;
  do {
    const problems = await harass(seed, 60);
    if (problems.length > 0) {
      const sentence = `Una cassa ne ha sofferto. Per rivederlo: npm run soak -- --hostile --minutes 0 --seed ${seed}`;
      return tellFailure(sentence, problems);
    }
    seed += 1;
  } while (performance.now() < end);
  console.log(`${seed - first} giri di disturbatori dal ${first}: nessuna cassa si è fermata o ha scritto qualcosa.`);
}

async function serveMonth(seed: number): Promise<void> {
  const onEvening = (day: string) => console.log(`${day}: casse, cloud, stampanti e terminali dicono lo stesso.`);
  const { journal, problems } = await simulateMonth(seed, { onEvening });
  if (problems.length === 0) return console.log(`\nMese ${seed}: ogni sera chiusa al centesimo.`);
  const sentence = `Il mese ${seed} è finito male. Per rivederlo: npm run soak -- --month --seed ${seed}`;
  tellFailure(sentence, [...journal(), ...problems]);
}

async function workWeek(seed: number): Promise<void> {
  const { journal, problems } = await simulateWeek(seed);
  if (problems.length === 0)
    return console.log(`Settimana ${seed}: tutto quello che è stato fatto è in ufficio, una volta.`);
  const sentence = `La settimana ${seed} è finita male. Per rivederla: npm run soak -- --week --seed ${seed}`;
  tellFailure(sentence, [...journal(), ...problems]);
}

async function serveEvenings(): Promise<void> {
  const end = performance.now() + Number(values.minutes) * 60_000;
  const first = aSeed();
  let seed = first;
  for (; performance.now() < end; seed += 1) {
    const { problems } = await simulateService(seed);
    if (problems.length === 0) continue;
    return tellFailure(`La serata ${seed} è finita male. Per rivederla: npm run soak -- --seed ${seed}`, problems);
  }
  console.log(
    `${seed - first} serate di servizio dalla ${first}: dopo ognuna casse, stampanti e cloud erano d'accordo.`,
  );
}
