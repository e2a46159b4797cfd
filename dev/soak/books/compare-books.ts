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
  openedAt: number,
  fiscalDays: readonly number[],
): Generator<Complaint, void> {
  const { machines } = fiscal;
  const apps = tills.map((till) => till.app()!);
  const files = apps.map(({ db }) => db);
  const askedAbout = apps.flatMap(documentsAskedAbout);
  const of = (who: string, problems: readonly string[]) => problems.map((problem) => ({ who, problem }));
  for (const [place, { memory }] of machines.entries()) {
    yield* of('books', disputedDay(cloud, files, { id: PRINTERS[place]!, memory }, fiscalDays[place]!, askedAbout));
  }
  yield* of('paper', disputedPaper(cloud, files, machines, FIRST_OPENING));
  yield* of('cards', disputedCharges(cloud, files, cards, apps.flatMap(chargesAskedAbout)));
  yield* of('cloud', unpaidBills(cloud, files, openedAt));
  yield* of('guests', staff?.disagreements() ?? []);
  for (const { name, disagreements } of roamers) yield* of(name, disagreements());
  for (const app of apps) yield* of(app.name, [...disagreements(cloud, app.db), ...untold(app)]);
}
