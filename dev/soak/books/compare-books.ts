import { disagreements, unpaidBills } from './agreement';
import { disputedCharges } from '../cards/disputed-charges';
import { disputedDay } from '../fiscal/three-books';
import { PRINTERS } from '../house';
import { chargesAskedAbout, documentsAskedAbout, untold } from './on-screen';
import { FIRST_OPENING, type House } from '../open-house';
import { disputedPaper } from './till-roll';

/** The evening is over, and everybody must tell the same of it. */
export function compareBooks(
  { journal, cloud, cards, fiscal, tills, roamers }: House,
  openedAt: number,
  fiscalDays: readonly number[],
): void {
  const { machines } = fiscal;
  const apps = tills.map((till) => till.app()!);
  const files = apps.map(({ db }) => db);
  const askedAbout = apps.flatMap(documentsAskedAbout);
  const complainOf = (who: string, problems: readonly string[]) => {
    for (const problem of problems) journal.complain(who, problem);
  };
  complainOf('cloud', unpaidBills(cloud, files, openedAt));
  complainOf('paper', disputedPaper(cloud, files, machines, FIRST_OPENING));
  for (const [place, { memory }] of machines.entries()) {
    complainOf('books', disputedDay(cloud, files, { id: PRINTERS[place]!, memory }, fiscalDays[place]!, askedAbout));
  }
  complainOf('cards', disputedCharges(cloud, files, cards, apps.flatMap(chargesAskedAbout)));
  for (const app of apps) complainOf(app.name, [...disagreements(cloud, app.db), ...untold(app)]);
  for (const { name, disagreements } of roamers) complainOf(name, disagreements());
}
