import type { PermissionKey } from '../../../src/domain/permission-keys';
import { workCapabilities, workKeysForKind } from '../../../src/domain/works/capabilities';
import { isOpenWork, type FieldWork } from '../../../src/domain/works/field-work';
import type { DocumentFiles } from '../../../src/platform/documents/documents';
import type { LocalDb } from '../../../src/store/local-db';
import { queuedInLane, readCommand } from '../../../src/sync/outbox/queue/outbox-queries';
import type { WorkGestures } from '../../../src/works/data/gestures/work-gestures';
import { readFieldWork, readLocationFieldWorks } from '../../../src/works/data/store/field-works';
import { keepWorkCustomers, readWorkCustomers } from '../../../src/works/data/store/work-customers';
import { readWorkBlock } from '../../../src/works/data/store/work-block';
import { HOURS_BESIDE_RULE } from '../../../src/works/data/gestures/segment-commands';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../../../src/works/data/stuck/settle-issue';
import {
  isWholeWorkRefused,
  workQueueIssues,
  type WorkQueueIssue,
} from '../../../src/works/data/stuck/work-queue-issues';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import { doSomething, finish, tellHours, timesOf, type OnSite } from './deeds';
import type { Diary } from './diary';
import type { Notebook } from './notebook';
import type { Office } from './office';
import type { PhoneApp } from './phone';

interface TechnicianFacts {
  staffId: string;
  diary: Diary;
  permissions: readonly PermissionKey[];
  files: DocumentFiles;
  notebook: Notebook;
  office: Office;
  note(what: string, ...facts: unknown[]): void;
}

const TAKEN_AWAY: readonly (string | null)[] = ['work_canceled_read_only', 'work_not_assigned_to_me'];

export function createTechnician(
  dice: Dice,
  { staffId, diary, permissions, files, notebook, office, note }: TechnicianFacts,
) {
  const capsOf = (isTask: boolean) => workCapabilities(workKeysForKind(permissions, isTask));
  const tried = new Set<string>();
  /** The works that aren't theirs to do any more, as far as they were told. */
  const lost = new Set<string>();

  function settle(db: LocalDb, gestures: WorkGestures, issue: WorkQueueIssue): void {
    const { id, kind, workId, segmentId, rule } = issue;
    const wasTried = tried.has(id);
    tried.add(id);
    if (workId && TAKEN_AWAY.includes(rule)) lost.add(workId);
    if (workId && rule === 'work_close_incomplete') office.completeCustomer(workId);
    if (workId && issue.text.includes('tutte e due le righe')) office.removeDoubles(workId);
    const hours = workId && readFieldWork(db, workId)?.segments.find((segment) => segment.id === segmentId);
    const visit = hours && diary.ended(workId).findLast(({ startAt }) => startAt < Date.parse(hours.endAt));
    const isOverlap = rule === 'staff_member_segment_overlap';
    // The office has told the same hours, or the cloud has these and wouldn't take a correction.
    const isThere = isOverlap && (kind !== 'addWorkSegment' || (visit && office.hasTold(workId, visit, hours.id)));
    if (rule === HOURS_BESIDE_RULE || isThere) {
      notebook.strike(workId, readCommand(db, id)!.variables);
      discardWorkQueueIssue(db, issue);
    } else if (visit && !wasTried && isOverlap) {
      // They leave again with their correction.
      gestures.updateSegment({ id: hours.id, workId, ...timesOf(visit) });
    } else if (wasTried && rule === 'work_close_incomplete') {
      note('waits for it to close by itself', workId);
    } else if (wasTried || issue.isNotice || lost.has(workId!)) {
      const { orderId, variables } = readCommand(db, id)!;
      const along = isWholeWorkRefused(issue) ? queuedInLane(db, orderId!) : [];
      const all = [{ kind, variables }, ...along];
      for (const command of all) notebook.strike(workId, command.variables);
      if (workId && all.some((command) => command.kind.endsWith('WorkSegment'))) diary.giveUp(workId);
      discardWorkQueueIssue(db, issue);
    } else retryWorkQueueIssue(db, issue);
  }

  /** What was done to its end, and what the phone wouldn't let them close. */
  const finished = new Map<string, string | null>();
  const openWorks = (db: LocalDb) =>
    readLocationFieldWorks(db, HOUSE).filter((work) => isOpenWork(work) && !lost.has(work.id));
  const onSite = ({ db, gestures }: PhoneApp, work: FieldWork): OnSite => {
    const caps = capsOf(work.kind === 'TASK');
    return { db, dice, files, staffId, diary, work, caps, gestures: notebook.following(gestures) };
  };

  return {
    async act(app: PhoneApp): Promise<void> {
      const { db } = app;
      const open = openWorks(db);
      const overdue = readWorkBlock(db, HOUSE)?.overdueIds ?? [];
      const urgent = open.filter(({ id }) => overdue.includes(id));
      const choice = urgent.length > 0 && dice.falls(0.9) ? urgent : open;
      if (choice.length === 0) return;
      const work = dice.oneOf(choice);
      const deed = await doSomething(onSite(app, work));
      note(deed, work.id, work.status);
    },

    /** At the end of a visit. */
    tell(app: PhoneApp, workId: string): void {
      const work = openWorks(app.db).find(({ id }) => id === workId);
      if (work) tellHours(onSite(app, work));
    },

    /** Nobody goes home before the day's works are closed. */
    async finishAll(app: PhoneApp): Promise<void> {
      for (const work of openWorks(app.db)) {
        const at = onSite(app, work);
        // They go there another day, or once more.
        if (at.caps.hours && !diary.hasEndedAt(work.id)) {
          tellHours(at);
          continue;
        }
        // With the customer before them, on the customer's own page.
        office.completeCustomer(work.id);
        const customers = readWorkCustomers(app.db, HOUSE).filter(({ id }) => id === work.customerId);
        keepWorkCustomers(
          app.db,
          HOUSE,
          customers.map((customer) => ({ ...customer, lite: false })),
        );
        const missing = await finish({ ...at, work: readFieldWork(app.db, work.id)! });
        note('has finished', work.id, missing);
        finished.set(work.id, missing);
      }
    },

    /** The works that are finished, and still open at the office. */
    leftOpen: (isClosed: (workId: string) => boolean): string[] =>
      [...finished]
        .filter(([id]) => !lost.has(id) && !isClosed(id))
        .map(([id, missing]) => `${id} can't be closed: ${missing ?? 'nothing is missing'}`),

    /** Tries once more what the cloud wouldn't take, and gives up what it won't take then. */
    attend({ db, engine, gestures }: PhoneApp): void {
      for (const issue of workQueueIssues(db).filter(({ state }) => state === 'flagged')) {
        note('is told', issue);
        settle(db, notebook.following(gestures), issue);
      }
      engine.kick();
    },
  };
}
