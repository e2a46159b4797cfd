import { joined } from '../../domain/joined';
import { waitsForPrinter, type UnsettledJob } from './unsettled-jobs';

/** A printer that stands still is named before any question: until somebody sees to it nothing comes out there. */
export function unsettledLabel(jobs: readonly Pick<UnsettledJob, 'waitsFor'>[]): string {
  const questions = jobs.filter(({ waitsFor }) => waitsFor === null).length;
  const isFirst = (job: Pick<UnsettledJob, 'waitsFor'>) => Number(waitsForPrinter(job));
  const waiting = jobs.toSorted((one, other) => isFirst(other) - isFirst(one));
  const [waitsFor, ...others] = new Set(waiting.flatMap((job) => job.waitsFor ?? []));
  const asked = questions === 1 ? 'una stampa da controllare' : `${questions} stampe da controllare`;
  if (waitsFor === undefined) return `${asked[0]!.toUpperCase()}${asked.slice(1)}`;
  return joined(', ', waitsFor, ...others, questions > 0 && asked);
}
