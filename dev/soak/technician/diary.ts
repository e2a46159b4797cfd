import { dayOfInstant } from '../../../src/domain/works/times/days-in-zone';
import type { Cloud } from '../../cloud/cloud';
import { secondsOf } from '../../cloud/works/on-site/quantities';
import { HOUR, MINUTE, SECOND } from '../clockwork/timeline';

export const ROME = 'Europe/Rome';
export const dayOf = (instant: number) => dayOfInstant(new Date(instant), ROME)!;

interface Visit {
  workId: string;
  startAt: number;
  /** Null while they are there. */
  endAt: number | null;
  /** As far as they know. */
  isTold: boolean;
  /** There is more to do on another day. */
  goesOn: boolean;
}

export type EndedVisit = Visit & { endAt: number };
const isEnded = (visit: Visit): visit is EndedVisit => visit.endAt !== null;

/** The page rounds to quarters of an hour, and people leave a little earlier or later. */
const SLACK_PER_VISIT = 30 * MINUTE;

/** Where a technician has been, and from when to when: what the bill should say, whatever their phone has proposed. */
export function createDiary() {
  const visits: Visit[] = [];
  /** Works whose hours somebody has given up, or others have taken from them. */
  const givenUp = new Set<string>();
  const of = (workId: string) => visits.filter((visit) => visit.workId === workId);

  return {
    here: () => visits.find(({ endAt }) => endAt === null),
    arrive: (workId: string, now: number, goesOn: boolean) =>
      void visits.push({ workId, startAt: now, endAt: null, isTold: false, goesOn: goesOn && of(workId).length === 0 }),
    /** It was too late to begin. */
    turnBack: () => void visits.pop(),
    ended: (workId: string): EndedVisit[] => of(workId).filter(isEnded),
    hasBeenAt: (workId: string): boolean => of(workId).length > 0,
    hasEndedAt(workId: string): boolean {
      const last = of(workId).at(-1);
      return last?.goesOn === false && isEnded(last);
    },
    giveUp: (workId: string) => void givenUp.add(workId),

    /** The works on whose bill a technician has other hours than they have worked. */
    wrongOnBill({ state }: Cloud, staffId: string): string[] {
      const told = [...new Set(visits.map(({ workId }) => workId))].filter(
        (id) => !givenUp.has(id) && state.works.get(id)!.status !== 'canceled' && of(id).every(({ isTold }) => isTold),
      );
      return told.flatMap((id) => {
        const worked = of(id)
          .filter(isEnded)
          .reduce((sum, { startAt, endAt }) => sum + endAt - startAt, 0);
        const billed =
          secondsOf(state.workSegments.where('workId', id).filter((one) => one.staffMemberId === staffId)) * SECOND;
        const hours = (ms: number) => `${(ms / HOUR).toFixed(1)} h`;
        const isRight = Math.abs(worked - billed) <= SLACK_PER_VISIT * of(id).length;
        return isRight ? [] : [`${id}: ${staffId} has worked ${hours(worked)}, ${hours(billed)} are billed`];
      });
    },

    /** What they worked where a colleague had closed the work before they told it. */
    closedBeforeTold: ({ state }: Cloud): number =>
      visits
        .filter(isEnded)
        .filter(({ workId, isTold }) => !isTold && state.works.get(workId)!.status === 'done')
        .reduce((sum, { startAt, endAt }) => sum + endAt - startAt, 0),
  };
}

export type Diary = ReturnType<typeof createDiary>;
