import { beforeEach, expect, it, vi } from 'vitest';
import type { CloudState } from '../../../../../dev/cloud/state';
import { log } from '../../../../platform/log';
import { applyBounds, MAX_SEND_ATTEMPTS } from '../../../../sync/engine/send-retry-limits';
import { resumeInNameOf } from '../../../../sync/outbox/queue/command-moves';
import { withSigner } from '../../../../sync/outbox/queue/enqueue';
import { sendAll } from '../../../../sync/send/send-passes';
import { retryWorkQueueIssue } from '../../stuck/settle-issue';
import { workQueueIssues } from '../../stuck/work-queue-issues';
import { openPhoneWithCloud } from '../../technician-fixture';
import type { PhoneWithCloud } from '../../technician-fixture';

const workId = 'int-spine';
const grantId = 'bruno-porto';

let phone: PhoneWithCloud;
let state: CloudState;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  ({ state } = phone.cloud);
  await phone.pull();
});

const transport = async () =>
  (await phone.inCloud(workId)).lines.filter(({ productId }) => productId === 'trasporto').map((line) => line.quantity);

interface Hindrance {
  begin(): void;
  end(): unknown;
}

it.each<[string, () => Hindrance]>([
  [
    'the office opens the canceled work again',
    () => {
      const work = state.works.get(workId)!;
      return { begin: () => state.works.put({ ...work, status: 'canceled' }), end: () => state.works.put(work) };
    },
  ],
  [
    'the office gives the work back to the technician',
    () => {
      const work = state.works.get(workId)!;
      return {
        begin: () => state.works.put({ ...work, assignedStaffIds: ['dip-anna'] }),
        end: () => state.works.put(work),
      };
    },
  ],
  [
    'the technician has the right again',
    () => {
      const grant = state.grants.get(grantId)!;
      const permissions = grant.permissions.filter((key) => !key.startsWith('workSelf.lines'));
      return {
        begin: () => state.grants.put({ ...grant, permissions }),
        end: () => [state.grants.put(grant), resumeInNameOf(phone.db, ['bruno'])],
      };
    },
  ],
])('brings both halves of a corrected quantity once %s', async (_what, hindrance) => {
  const { begin, end } = hindrance();
  begin();
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  withSigner('bruno', () => phone.gestures.setServiceQuantity({ ...line, quantity: '5' }));
  await phone.sendAllThereIs();
  expect(workQueueIssues(phone.db)).toMatchObject([{ willLose: ['1 correzione della quantità'] }]);
  expect(await transport()).toEqual(['1']);

  end();
  await phone.pull();
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(phone.db)]).toEqual([['5'], []]);
});

it('adds the new line before anything else is sent, however long that takes', async () => {
  const { calls, db, gestures, sender } = phone;
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  gestures.addNote({ workId: 'int-montaggio', body: 'Finito', inReport: false });
  calls.length = 0;
  await sendAll(sender, db);
  const sent = ['PosFieldRemoveWorkProduct', 'PosFieldAddWorkProduct', 'PosFieldAddWorkNote'];
  expect(calls.map(({ operation }) => operation)).toEqual(sent);
});

it('bills no service twice while somebody has to see to a removal over which the cloud has stumbled', async () => {
  const { db, faults, gestures, sender } = phone;
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }] });
  for (let attempt = 0; attempt < MAX_SEND_ATTEMPTS; attempt++) await sendAll(sender, db);
  faults.stop();
  applyBounds(db, Date.now(), null);
  await phone.sendAllThereIs();
  expect(await transport()).toEqual(['1']);
  expect(retryWorkQueueIssue(db, workQueueIssues(db)[0]!)).toBe(true);
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
});
