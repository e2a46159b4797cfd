import { isOpenWork } from '../../../src/domain/works/field-work';
import type { DocumentFiles } from '../../../src/platform/documents/documents';
import type { LocalDb } from '../../../src/store/local-db';
import { readCommand } from '../../../src/sync/outbox/queue/outbox-queries';
import type { WorkGestures } from '../../../src/works/data/gestures/work-gestures';
import { readFieldWork, readLocationFieldWorks } from '../../../src/works/data/store/field-works';
import { readWorkBlock } from '../../../src/works/data/store/work-block';
import { discardWorkQueueIssue, retryWorkQueueIssue } from '../../../src/works/data/stuck/settle-issue';
import { workQueueIssues, type WorkQueueIssue } from '../../../src/works/data/stuck/work-queue-issues';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import { doSomething, someHours } from './deeds';
import type { Notebook } from './notebook';
import type { Office } from './office';
import type { PhoneApp } from './phone';

interface TechnicianFacts {
  staffId: string;
  files: DocumentFiles;
  notebook: Notebook;
  office: Office;
  note(what: string, ...facts: unknown[]): void;
}

const TAKEN_AWAY: readonly (string | null)[] = ['work_canceled_read_only', 'work_not_assigned_to_me'];

export function createTechnician(dice: Dice, { staffId, files, notebook, office, note }: TechnicianFacts) {
  const tried = new Set<string>();
  /** The works that aren't theirs to do any more, as far as they were told. */
  const lost = new Set<string>();

  function settle(db: LocalDb, gestures: WorkGestures, issue: WorkQueueIssue): void {
    const { id, kind, workId, segmentId, rule } = issue;
    const wasTried = tried.has(id);
    tried.add(id);
    if (workId && TAKEN_AWAY.includes(rule)) lost.add(workId);
    if (workId && rule === 'work_close_incomplete') office.completeCustomer(workId);
    const hours = workId && readFieldWork(db, workId)?.segments.find((segment) => segment.id === segmentId);
    if (hours && rule === 'staff_member_segment_overlap') {
      gestures.updateSegment({ id: hours.id, workId, ...someHours({ db, dice, staffId }) });
      // Hours that the cloud never took leave again with their correction, the others have it behind them.
      if (kind !== 'addWorkSegment') discardWorkQueueIssue(db, issue);
    } else if (wasTried || lost.has(workId!)) {
      notebook.strike(workId, readCommand(db, id)!.variables);
      discardWorkQueueIssue(db, issue);
    } else retryWorkQueueIssue(db, issue);
  }

  return {
    async act({ db, gestures }: PhoneApp): Promise<void> {
      const open = readLocationFieldWorks(db, HOUSE).filter((work) => isOpenWork(work) && !lost.has(work.id));
      const overdue = readWorkBlock(db, HOUSE)?.overdueIds ?? [];
      const urgent = open.filter(({ id }) => overdue.includes(id));
      const choice = urgent.length > 0 && dice.falls(0.9) ? urgent : open;
      if (choice.length === 0) return;
      const work = dice.oneOf(choice);
      const deed = await doSomething({ db, dice, files, staffId, work, gestures: notebook.following(gestures) });
      note(deed, work.id, work.status);
    },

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
