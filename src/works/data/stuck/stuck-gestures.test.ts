import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PermissionKey } from '../../../domain/permission-keys';
import { log } from '../../../platform/log';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { flag, park } from '../../../sync/outbox/queue/command-moves';
import { SEND_INTERRUPTED_RULE } from '../../../sync/outbox/queue/command-state';
import { pendingKinds } from '../../../sync/outbox/queue/outbox-queries';
import { startFieldWorksPull } from '../pull/field-works-loop';
import { localCloseMissing } from '../rules/local-close-missing';
import { WORK_CLOSE_INCOMPLETE_RULE, WORK_OVERDUE_BLOCKED_RULE } from '../send/work-rule-of';
import { openPhoneWithCloud, PORTO, type PhoneWithCloud } from '../technician-fixture';
import { discardWorkQueueIssue, retryWorkQueueIssue } from './settle-issue';
import { workQueueIssues } from './work-queue-issues';

const workId = 'int-montaggio';
const lane = `work:${workId}`;
/** From nine to ten in Rome. */
const hours = { workId, startAt: '2026-03-06T08:00:00.000Z', endAt: '2026-03-06T09:00:00.000Z' };
const LATER = '2026-03-06T10:00:00.000Z';

let phone: PhoneWithCloud;
let workLabel: string;
beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T08:00:00.000Z'), toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  await phone.pull();
  workLabel = `#${phone.onPhone(workId).number}`;
});
afterEach(() => void vi.useRealTimers());

const issues = () => workQueueIssues(phone.db);
const firstIssue = () => issues()[0]!;

/** The last command that waits in the outbox. */
const lastQueued = () =>
  phone.db.all<{ id: string }>(`SELECT id FROM outbox_command WHERE state = 'pending' ORDER BY seq DESC`)[0]!.id;

it('says which hours are in the way of refused ones, and drops all that was done to these', async () => {
  const { gestures, db } = phone;
  gestures.addSegment(hours);
  const id = gestures.addSegment({ ...hours, endAt: LATER });
  await phone.sendAllThereIs();

  expect(issues()).toMatchObject([
    {
      workId,
      workTitle: `Intervento n. ${workLabel.slice(1)}`,
      segmentId: id,
      state: 'flagged',
      willLose: [`il periodo 09:00–11:00 di ${workLabel}`],
      text: `Il periodo 09:00–11:00 su ${workLabel} si sovrappone ad altre tue ore: ${workLabel} (09:00–10:00). Correggi gli orari dell’intervento: il periodo ripartirà da solo. Se sono le stesse ore, «Scarta» toglie queste.`,
    },
  ]);
  const issue = firstIssue();
  expect(discardWorkQueueIssue(db, issue)).toBe(true);
  expect([issues(), pendingKinds(db, lane)]).toEqual([[], []]);

  // Taking the hours back settles it too.
  const again = gestures.addSegment({ ...hours, endAt: LATER });
  await phone.sendAllThereIs();
  expect(issues()).toHaveLength(1);
  gestures.deleteSegment(again, workId);
  await phone.sendAllThereIs();
  expect([issues(), pendingKinds(db, lane)]).toEqual([[], []]);
  expect([retryWorkQueueIssue(db, issue), discardWorkQueueIssue(db, issue)]).toEqual([false, false]);
});

it('sends refused hours again together with their corrections', async () => {
  const { gestures, db, faults } = phone;
  gestures.addSegment(hours);
  await phone.sendAllThereIs();
  const id = gestures.addSegment({ ...hours, endAt: LATER });
  // The correction has to queue on its own, since the add may have arrived; then the cloud says that it hasn't.
  faults.next({ kind: 'cut' }, 'PosFieldAddWorkSegment');
  const add = lastQueued();
  await phone.sendAllThereIs();
  gestures.updateSegment({ id, workId, startAt: hours.endAt });
  flag(db, add, 'refused', 'staff_member_segment_overlap');

  expect(firstIssue().willLose).toHaveLength(2);
  expect(retryWorkQueueIssue(db, firstIssue())).toBe(true);
  expect(pendingKinds(db, lane)).toEqual(['addWorkSegment']);
  await phone.sendAllThereIs();
  expect(phone.stuck()).toEqual([]);
  expect((await phone.inCloud(workId)).totalSeconds).toBe(2 * 3600);
});

it('loses no correction of hours that the cloud has had all along', async () => {
  const { gestures, db, faults } = phone;
  const id = gestures.addSegment(hours);
  const add = lastQueued();
  faults.next({ kind: 'lost' }, 'PosFieldAddWorkSegment');
  await phone.sendAllThereIs();
  flag(db, add, 'interrupted', SEND_INTERRUPTED_RULE);
  expect(firstIssue().text).toBe('L’invio si è interrotto a metà (app chiusa). Riprova.');

  expect(retryWorkQueueIssue(db, firstIssue())).toBe(true);
  gestures.updateSegment({ id, workId, endAt: LATER });
  await phone.sendAllThereIs();
  expect((await phone.inCloud(workId)).totalSeconds).toBe(2 * 3600);
});

it('lets a refused "Fatto" be pressed again once it is discarded', async () => {
  const { gestures, db } = phone;
  expect(localCloseMissing(phone.onPhone(workId), { customerLite: true })).toEqual(['customer', 'answers', 'hours']);
  gestures.changeStatus({ workId, status: 'done' });
  await phone.sendAllThereIs();
  expect(firstIssue()).toMatchObject({ willLose: ['1 cambio di stato'] });
  expect(firstIssue().text).toContain('Non si è chiuso: mancano cliente, risposte e orari. Completa');

  const never = () => () => {};
  const stop = startFieldWorksPull({ pull: () => phone.pull(), subscribeStatus: never, onForeground: never });
  discardWorkQueueIssue(db, firstIssue());
  await vi.waitFor(() => expect(phone.onPhone(workId).status).toBe('scheduled'));
  stop();
});

const CUSTOMER_MISSING = 'work_close_incomplete: missing=customer';

it.each<[rights: PermissionKey[], lastError: string, text: string]>([
  [['workSelf.customerPromote'], CUSTOMER_MISSING, 'manca il cliente. Completa il cliente, poi tocca «Ritenta».'],
  [[], CUSTOMER_MISSING, 'manca il cliente. Fallo completare all’ufficio, poi tocca «Ritenta».'],
  [[], 'refused', 'manca ancora qualcosa. Completa quello che manca: «Fatto» riparte da solo.'],
])('explains to somebody with the rights %j a refused "Fatto" (%s)', (rights, lastError, text) => {
  writeActivePermissions(phone.db, PORTO, rights, LATER);
  phone.gestures.changeStatus({ workId, status: 'done' });
  flag(phone.db, lastQueued(), lastError, WORK_CLOSE_INCOMPLETE_RULE);
  expect(firstIssue().text).toBe(`Non si è chiuso: ${text}`);
});

it('lists whatever is stuck, also what it can’t read', async () => {
  const { gestures, db } = phone;
  const stop = (rule: string | null, move = flag) => move(db, lastQueued(), 'refused', rule);
  gestures.recordScan({ assetId: 'spi-001', kind: 'CENSUS', method: 'QR', fix: null });
  stop('not_found');
  await phone.shoot(workId);
  stop('work_media_file_missing');
  gestures.answerChecklist({ workId, answers: ['a', 'b', 'c'].map((fieldId) => ({ fieldId, value: 'yes' })) });
  stop('permission_missing');
  gestures.deleteSegment('unknown', workId);
  stop('work_segment_not_mine');
  gestures.addNote({ workId, body: 'Guarnizione', inReport: false });
  stop(WORK_OVERDUE_BLOCKED_RULE, park);
  gestures.addSegment(hours);
  db.run(`UPDATE outbox_command SET variables = '{' WHERE id = ?`, [lastQueued()]);
  stop(null);

  const title = `Intervento n. ${workLabel.slice(1)}`;
  const shown = issues().map((issue) => [issue.workTitle, issue.willLose.join(), issue.text.split(/[:.;]/)[0]]);
  expect(shown).toEqual([
    ['Censimento', '1 scansione', 'Il server non trova più l’intervento o il bene'],
    [title, '1 foto', 'Il file della foto non è più sul telefono'],
    [title, '3 risposte', 'Non hai il permesso per farlo'],
    [title, '1 cancellazione di ore', 'Il server non riconosce queste ore come tue'],
    [title, '', 'Hai interventi scaduti da più di 72 ore'],
    [title, '1 periodo di ore', 'Il server ha rifiutato questo gesto'],
  ]);
  expect(discardWorkQueueIssue(db, issues()[4]!)).toBe(false);
});
