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
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../../../src/works/data/stuck/settle-issue';
import {
  isWholeWorkRefused,
  workQueueIssues,
  type WorkQueueIssue,
} from '../../../src/works/data/stuck/work-queue-issues';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import { doSomething, finish, someHours, type OnSite } from './deeds';
import type { Notebook } from './notebook';
import type { Office } from './office';
import type { PhoneApp } from './phone';

interface TechnicianFacts {
  staffId: string;
  permissions: readonly PermissionKey[];
  files: DocumentFiles;
  notebook: Notebook;
  office: Office;
  note(what: string, ...facts: unknown[]): void;
}

const TAKEN_AWAY: readonly (string | null)[] = ['work_canceled_read_only', 'work_not_assigned_to_me'];

export function createTechnician(dice: Dice, { staffId, permissions, files, notebook, office, note }: TechnicianFacts) {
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
    if (hours && rule === 'staff_member_segment_overlap') {
      gestures.updateSegment({ id: hours.id, workId, ...someHours({ db, dice, staffId }) });
      // Hours that the cloud never took leave again with their correction, the others have it behind them.
      if (kind !== 'addWorkSegment') discardWorkQueueIssue(db, issue);
    } else if (wasTried && rule === 'work_close_incomplete') {
      note('waits for it to close by itself', workId);
    } else if (wasTried || issue.isNotice || lost.has(workId!)) {
      const { orderId, variables } = readCommand(db, id)!;
      const along = isWholeWorkRefused(issue) ? queuedInLane(db, orderId!) : [];
      for (const command of [{ variables }, ...along]) notebook.strike(workId, command.variables);
      discardWorkQueueIssue(db, issue);
    } else retryWorkQueueIssue(db, issue);
  }

  /** What was done to its end, and what the phone wouldn't let them close. */
  const finished = new Map<string, string | null>();
  const openWorks = (db: LocalDb) =>
    readLocationFieldWorks(db, HOUSE).filter((work) => isOpenWork(work) && !lost.has(work.id));
  const onSite = ({ db, gestures }: PhoneApp, work: FieldWork): OnSite => {
    const caps = capsOf(work.kind === 'TASK');
    return { db, dice, files, staffId, work, caps, gestures: notebook.following(gestures) };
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

    /** Nobody goes home before the day's works are closed. */
    async finishAll(app: PhoneApp): Promise<void> {
      for (const work of openWorks(app.db)) {
        // With the customer before them, on the customer's own page.
        office.completeCustomer(work.id);
        const customers = readWorkCustomers(app.db, HOUSE).filter(({ id }) => id === work.customerId);
        keepWorkCustomers(
          app.db,
          HOUSE,
          customers.map((customer) => ({ ...customer, lite: false })),
        );
        const missing = await finish(onSite(app, work));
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
