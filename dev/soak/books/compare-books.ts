import { disagreements, unpaidBills } from './agreement';
import { disputedCharges } from '../cards/disputed-charges';
import { disputedDay } from '../fiscal/three-books';
import { PRINTERS } from '../house';
import { chargesAskedAbout, documentsAskedAbout, untold } from './on-screen';
import { FIRST_OPENING, type House } from '../open-house';
import { disputedPaper } from './till-roll';

interface Complaint {
  who: string;
  problem: string;
}

/** Everybody must tell the same of the evening, sooner or later. Tells one after the other what they don't. */
export function* compareBooks(
  { cloud, cards, fiscal, staff, tills, roamers }: House,
  { since, fiscalDays }: NonNullable<House['uncompared']>,
): Generator<Complaint, void> {
  const { machines } = fiscal;
  const apps = tills.filter((till) => !till.isAway()).map((till) => till.app()!);
  const files = apps.map(({ db }) => db);
  const askedAbout = apps.flatMap(documentsAskedAbout);
  const of = (who: string, problems: readonly string[]) => problems.map((problem) => ({ who, problem }));
  for (const app of apps) yield* of(app.name, [...disagreements(cloud, app.db), ...untold(app)]);
  // All others' books lack what only a broken tablet knows.
  if (apps.length < tills.length) return;
  for (const [place, { memory }] of machines.entries()) {
    const first = fiscalDays[place]!;
    for (let zNumber = first; zNumber <= Math.max(first, memory.closures); zNumber++)
      yield* of('books', disputedDay(cloud, files, { id: PRINTERS[place]!, memory }, zNumber, askedAbout));
  }
  yield* of('paper', disputedPaper(cloud, files, machines, FIRST_OPENING));
  yield* of('cards', disputedCharges(cloud, files, cards, apps.flatMap(chargesAskedAbout)));
  yield* of('cloud', unpaidBills(cloud, files, since));
  yield* of('guests', staff?.disagreements() ?? []);
  for (const { name, disagreements } of roamers) yield* of(name, disagreements());
}
