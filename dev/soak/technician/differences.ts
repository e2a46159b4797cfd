import { PosFieldWorkDocument } from '../../../src/api/operations/works/field-works';
import type { LocalDb } from '../../../src/store/local-db';
import { workIdOfLane, workLaneOf } from '../../../src/sync/outbox/lanes';
import { UNSETTLED } from '../../../src/sync/outbox/queue/command-state';
import { notDoneKindsInLane } from '../../../src/sync/outbox/queue/outbox-queries';
import { readFieldMedia } from '../../../src/works/data/store/field-media';
import { readFieldWork, readLocationFieldWorks } from '../../../src/works/data/store/field-works';
import { workQueueIssues } from '../../../src/works/data/stuck/work-queue-issues';
import { askAs } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import { HOUSE } from '../people/menu';
import { factsOf, type Facts } from './facts';
import type { Notebook } from './notebook';
import { isShared } from './office';

interface Waiting {
  kind: string;
  lane: string;
  state: string;
  rule: string | null;
  lastError: string | null;
}

/** What a technician has recorded, what their phone shows and what the cloud holds, where the three differ. */
export function differences(cloud: Cloud, db: LocalDb, notebook: Notebook): string[] {
  /** On the screen, as something to settle. */
  const unsettled = new Set(workQueueIssues(db).map(({ workId }) => workId));
  const waiting = db.all<Waiting>(
    `SELECT kind, order_id AS lane, state, rule, last_error AS lastError FROM outbox_command WHERE state IN ${UNSETTLED}`,
  );
  const workOf = (lane: string) => workIdOfLane(lane) ?? readFieldMedia(db, lane.slice(lane.indexOf(':') + 1))?.workId;

  const pictureOf = albumOf(cloud, db, notebook);
  function inCloud(id: string): Facts {
    const { data } = askAs(cloud, 'nadia')(PosFieldWorkDocument, { locationId: HOUSE, id });
    return factsOf(data!.work!, pictureOf);
  }

  return [
    ...waiting
      .filter(({ lane }) => !unsettled.has(workOf(lane) ?? null))
      .map((command) => `waits without a word: ${JSON.stringify(command)}`),
    ...notebook
      .workIds()
      .filter((id) => !unsettled.has(id))
      .flatMap((id) =>
        notebook
          .missingFrom(id, inCloud(id), isShared(cloud, id))
          // Canceled while a colleague corrected a quantity, the work has lost the service that asks, and they are told.
          .filter((what) => !(cloud.state.works.get(id)!.status === 'canceled' && what.startsWith('answer ')))
          .map((what) => `${id} ${what}`),
      ),
    ...readLocationFieldWorks(db, HOUSE)
      .filter(({ id }) => !unsettled.has(id))
      .flatMap((work) => unlike(work.id, factsOf(work, pictureOf), inCloud(work.id))),
  ];
}

/** What is on a picture, by its key or by its id on the phone. */
const albumOf =
  (cloud: Cloud, db: LocalDb, notebook: Notebook) =>
  (name: string): string | null => {
    const content = cloud.state.files.get(readFieldMedia(db, name)?.key ?? name)?.content;
    return content ? new TextDecoder().decode(content) : notebook.pictureOf(name);
  };

/** What was recorded on the phone, and isn't to be seen there, without a word about it. */
export const vanished = (cloud: Cloud, db: LocalDb, notebook: Notebook): string[] =>
  notebook.workIds().flatMap((id) => {
    const isTold = workQueueIssues(db).some(({ workId, isNotice }) => isNotice && workId === id);
    const work = isTold ? null : readFieldWork(db, id);
    // A work whose "Fatto" was refused isn't shown as if it were done.
    const isStepOpen = notDoneKindsInLane(db, workLaneOf(id)).includes('changeWorkStatus');
    return work
      ? notebook
          .missingFrom(id, factsOf(work, albumOf(cloud, db, notebook)), isShared(cloud, id))
          .filter((what) => !(isStepOpen && what.startsWith('status:')))
          .map((what) => `${id} ${what}`)
      : [];
  });

const unlike = (workId: string, phone: Facts, cloud: Facts): string[] =>
  Object.keys({ ...phone, ...cloud })
    .filter((name) => phone[name] !== cloud[name])
    .map((name) => `${workId} ${name}: phone ${phone[name]}, cloud ${cloud[name]}`);

/**
 * Whether the phone has a place for what vanished. A colleague who corrects a quantity takes the service away for a moment:
 * whoever reads the work just then sees its questions, and the photos that answer them, only with the next look.
 */
export function hasPlace(db: LocalDb, what: string): boolean {
  const [, workId, fieldId] = /^(\S+) answer (\S+) foto /.exec(what) ?? [];
  const asked = workId ? readFieldWork(db, workId)!.checklists.flatMap(({ checklist }) => checklist.fields) : [];
  return !fieldId || asked.some((field) => field.fieldId === fieldId);
}
