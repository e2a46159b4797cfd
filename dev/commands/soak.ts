import { parseArgs } from 'node:util';
import { simulateDay } from '../soak/day';
import { MACHINES, type Make } from '../soak/fiscal/machines';
import { simulateFiscalMonth } from '../soak/fiscal-month';

// Serves one simulated evening after another until the time is up or one ends badly. `--seed` serves that one again and
// tells all that happened in it. `--month epson` serves a month on that make of fiscal printer, or on `all` of them.

const { values } = parseArgs({
  options: { minutes: { type: 'string', default: '1' }, seed: { type: 'string' }, month: { type: 'string' } },
});

if (values.month !== undefined) {
  const seed = Number(values.seed ?? Date.now() % 1_000_000_000);
  const makes = values.month === 'all' ? Object.keys(MACHINES) : [values.month];
  for (const make of makes) {
    if (!Object.hasOwn(MACHINES, make)) throw new Error(`--month: ${Object.keys(MACHINES).join(', ')} o all`);
    const { documents, journal, problems } = await simulateFiscalMonth(make as Make, seed);
    if (problems.length > 0) {
      console.log([...journal(), ...problems].join('\n'));
      console.error(`\nIl mese ${seed} su ${make} è finito male.`);
      process.exit(1);
    }
    console.log(`${make}, mese ${seed}: ${documents} documenti, ogni sera gli stessi su stampante, cassa e cloud.`);
  }
  process.exit();
}

if (values.seed !== undefined) {
  const { journal, problems } = await simulateDay(Number(values.seed));
  console.log([...journal(), ...problems].join('\n'));
  process.exit(problems.length > 0 ? 1 : 0);
}

const end = performance.now() + Number(values.minutes) * 60_000;
const first = Date.now() % 1_000_000_000;
let seed = first;
for (; performance.now() < end; seed += 1) {
  const { problems } = await simulateDay(seed);
  if (problems.length === 0) continue;
  console.error(problems.join('\n'));
  console.error(`\nLa serata ${seed} è finita male. Per rivederla: npm run soak -- --seed ${seed}`);
  process.exit(1);
}
console.log(`${seed - first} serate di servizio dalla ${first}: dopo ognuna casse, stampanti e cloud erano d'accordo.`);
