/*
 * Follows a corrected quantity from the gesture on the phone to the bill in the cloud. One
 * correction takes two requests, adding the new line and then removing the replaced one, so
 * whatever happens between them can leave a service billed twice. The tests lose, cut, refuse or
 * delay one of the requests, or write to the cloud's state directly in the part of the office or a
 * colleague. Afterwards they empty the queue and compare the quantities in the cloud with the
 * issues on the phone. Each test starts from a fresh phone that has pulled once, with a single
 * transport line of quantity 1.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Fault } from '../../../../../dev/cloud/faults';
import type { CloudState } from '../../../../../dev/cloud/state';
import { executorAs } from '../../../../../dev/cloud/executor-as';
import { GraphqlRequestError } from '../../../../api/graphql-executor';
import {
  PosFieldAddWorkProductDocument,
  PosFieldRemoveWorkProductDocument,
} from '../../../../api/operations/works/field-works';
import { log } from '../../../../platform/log';
import { joinQuantityCorrections } from '../../../../store/db/schema/join-quantity-corrections';
import { applyBounds, MAX_SEND_ATTEMPTS } from '../../../../sync/engine/send-retry-limits';
import { resumeInNameOf } from '../../../../sync/outbox/queue/command-moves';
import { commandRecord } from '../../../../sync/outbox/commands/command-record';
import { workLaneOf } from '../../../../sync/outbox/lanes';
import { enqueue, withSigner } from '../../../../sync/outbox/queue/enqueue';
import { pendingKinds } from '../../../../sync/outbox/queue/outbox-queries';
import { sendAll } from '../../../../sync/send/send-passes';
import { retryWorkQueueIssue } from '../../stuck/settle-issue';
import { workQueueIssues } from '../../stuck/work-queue-issues';
import { openPhoneWithCloud, type PhoneWithCloud } from '../../technician-fixture';

const workId = 'int-spine';
const grantId = 'bruno-porto';

let phone: PhoneWithCloud;
let state: CloudState;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  // This is the state of the very cloud the phone talks to: what a test writes here counts for the
  // next request, while the phone's own copy stays as it was pulled.
  ({ state } = phone.cloud);
  await phone.pull();
});

/**
 * Reads the cloud and not the phone, so a quantity still in the queue doesn't show. ['1'] means
 * nothing has arrived, ['1', '5'] that the correction is halfway, and ['5'] that it is complete.
 */
const transport = async () =>
  (await phone.inCloud(workId)).lines.filter(({ productId }) => productId === 'trasporto').map((line) => line.quantity);

interface Hindrance {
  begin(): void;
  end(): unknown;
}

// The cases are functions because the table is built while the tests are collected, before
// beforeEach has set state and phone. Each reads its record when the test runs and keeps it, so
// that end can put back exactly what begin has changed.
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
        // The returned right alone is not relied on here: the case itself resumes what waits in
        // Bruno's name. The other two only restore the work and leave the rest to the pull that
        // follows.
        end: () => [state.grants.put(grant), resumeInNameOf(phone.db, ['bruno'])],
      };
    },
  ],
])('brings both halves of a corrected quantity once %s', async (_what, hindrance) => {
  const { begin, end } = hindrance();
  begin();
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  // The signer is named because the last case resumes commands by that name.
  withSigner('bruno', () => phone.gestures.setServiceQuantity({ ...line, quantity: '5' }));
  await phone.sendAllThereIs();
  // Two requests are outstanding, but the person sees one correction. The old line is still
  // billed, since its removal must not go ahead when the new line is refused.
  expect(workQueueIssues(phone.db)).toMatchObject([{ willLose: ['1 correzione della quantità'] }]);
  expect(await transport()).toEqual(['1']);

  end();
  await phone.pull();
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(phone.db)]).toEqual([['5'], []]);
});

it('adds the new line before the old one goes, and nothing else in between', async () => {
  const { calls, db, gestures, sender } = phone;
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  gestures.addNote({ workId: 'int-montaggio', body: 'Finito', inReport: false });
  // Empties the recording in place, so that the requests of the pull in beforeEach don't count.
  calls.length = 0;
  await sendAll(sender, db);
  // The work is read before anything is written. The note belongs to another work and was queued
  // later; it must not slip in between the two halves, where a break would leave both lines billed
  // for longer.
  const sent = ['PosFieldWork', 'PosFieldAddWorkProduct', 'PosFieldRemoveWorkProduct', 'PosFieldAddWorkNote'];
  expect(calls.map(({ operation }) => operation)).toEqual(sent);
});

it('bills no service twice while somebody has to see to a removal over which the cloud has stumbled', async () => {
  const { db, faults, gestures, sender } = phone;
  const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  // With a rate of 1 every request fails, whatever the seed.
  faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }] });
  for (let attempt = 0; attempt < MAX_SEND_ATTEMPTS; attempt++) await sendAll(sender, db);
  faults.stop();
  // The attempts are used up by now, so the correction is left to a person. That is why the next
  // sending changes nothing although the faults have stopped: the bill keeps its 1 until somebody
  // retries.
  applyBounds(db, Date.now(), null);
  await phone.sendAllThereIs();
  expect(await transport()).toEqual(['1']);
  expect(retryWorkQueueIssue(db, workQueueIssues(db)[0]!)).toBe(true);
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
});

const line = { workId, productId: 'trasporto', replacesLineId: 'int-spine-trasporto' };
const refusal = { kind: 'refused', code: 'WORK_VALIDATION_ERROR', rule: 'line_has_imputed_segments' } as const;

/** Each may be the last that is heard of the phone for a while. */
it.each<[string, Fault, string, string[]]>([
  ['the new line’s answer is lost', { kind: 'lost' }, 'PosFieldAddWorkProduct', ['1', '5']],
  ['nobody hears of the removal', { kind: 'cut' }, 'PosFieldRemoveWorkProduct', ['1', '5']],
  ['the removal’s answer is lost', { kind: 'lost' }, 'PosFieldRemoveWorkProduct', ['5']],
  ['the removal is refused', refusal, 'PosFieldRemoveWorkProduct', ['1']],
])('has the service on the bill while %s, and once in the end', async (_what, fault, operation, meanwhile) => {
  const { db, faults, gestures, sender } = phone;
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  // A lost answer means that the cloud has done what was asked, a cut request that it never heard
  // of it. So a lost answer to the new line and a cut removal both leave 1 and 5, while a lost
  // answer to the removal leaves 5. When the removal is refused, the added 5 is taken back and 1
  // remains.
  faults.next(fault, operation);
  await sendAll(sender, db);
  expect(await transport()).toEqual(meanwhile);
  // A row that leaves no issue passes over this loop and has to finish by sending alone.
  for (const issue of workQueueIssues(db)) {
    expect(issue.text).toMatch('Trasporto: ');
    retryWorkQueueIssue(db, issue);
  }
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
});

it('asks whoever is overtaken between the two, and bills theirs until they answer', async () => {
  const { db, gestures, sender } = phone;
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  const { execute } = sender;
  sender.execute = (document, ...rest) => {
    // Acts just before the removal goes out, when the 5 is already there. A colleague's correction
    // gives the line a new id, so the one that the phone wants to remove is gone. The second
    // condition makes this happen once, as the old line no longer exists afterwards.
    if (document === PosFieldRemoveWorkProductDocument && state.workLines.get(line.replacesLineId)) {
      const old = state.workLines.get(line.replacesLineId)!;
      state.workLines.delete(old.id);
      state.workLines.put({ ...old, id: 'theirs', quantity: '3' });
    }
    return execute(document, ...rest);
  };
  await phone.sendAllThereIs();
  // The phone takes back its own 5 instead of leaving it beside the 3, and asks. Retrying is the
  // answer that insists on 5.
  expect([await transport(), workQueueIssues(db)]).toMatchObject([
    ['3'],
    [{ text: expect.stringMatching('adesso è 3') }],
  ]);
  retryWorkQueueIssue(db, workQueueIssues(db)[0]!);
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
});

it.each(['pending', 'flagged', 'sending'])(
  'brings whole what an older version had queued as two commands, %s',
  async (left) => {
    const { db, gestures } = phone;
    gestures.setServiceQuantity({ ...line, quantity: '5' });
    const [added] = db.all<{ id: string; order_id: string; occurred_at: string }>('SELECT * FROM outbox_command');
    const { id, order_id, occurred_at } = added!;
    // Rebuilds the queue with two commands out of the single one that the gesture makes. The added
    // line moves up one place and loses its reference to the old line; the removal takes the place
    // before it. With the addition at 7, the removal gets 7 and the addition 8.
    db.run(
      `UPDATE outbox_command SET variables = json_remove(variables, '$.replacesLineId'), seq = seq + 1 WHERE id = ?`,
      [id],
    );
    db.run(
      `INSERT INTO outbox_command (seq, id, kind, order_id, variables, occurred_at, state, updated_at, rule)
      SELECT seq - 1, 'removal', 'removeWorkProduct', ?, ?, ?, ?, '', 'work_not_assigned_to_me' FROM outbox_command WHERE id = ?`,
      [order_id, JSON.stringify({ locationId: 'porto', id: line.replacesLineId }), occurred_at, left, id],
    );
    // Joins the pair again before anything is sent. Sent as they stand, the removal would come
    // first and the service could be missing from the bill in between.
    joinQuantityCorrections(db);
    await phone.pull();
    await phone.sendAllThereIs();
    expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
  },
);

it('takes no removal that an older version has left for refused when the line is gone', async () => {
  const removal = { locationId: 'porto', id: 'gone' };
  // Enqueued by hand, because the gesture makes no removal on its own. The line isn't in the
  // cloud, which is what the removal wanted, so it must leave neither an issue nor a waiting
  // command.
  enqueue(phone.db, commandRecord('removeWorkProduct', workLaneOf(workId), new Date().toISOString(), removal));
  await phone.sendAllThereIs();
  expect([workQueueIssues(phone.db), pendingKinds(phone.db, workLaneOf(workId))]).toEqual([[], []]);
});

it.each(['the removal', 'the new line’s answer'])(
  'says that both lines are on the bill when the work is taken away around %s',
  async (what) => {
    const { db, gestures, sender } = phone;
    const work = state.works.get(workId)!;
    gestures.setServiceQuantity({ ...line, quantity: '5' });
    if (what !== 'the removal') phone.faults.next({ kind: 'lost' }, 'PosFieldAddWorkProduct');
    const { execute } = sender;
    sender.execute = async (document, ...rest) => {
      try {
        return await execute(document, ...rest);
      } finally {
        // Being in finally, this runs whether the answer comes or is lost. Either way the cloud
        // has the new line before the work is taken away, and the phone may then remove neither of
        // the two.
        if (document === PosFieldAddWorkProductDocument) state.works.put({ ...work, assignedStaffIds: ['dip-anna'] });
      }
    };
    await sendAll(sender, db);
    await phone.sendAllThereIs();
    expect([await transport(), workQueueIssues(db)]).toMatchObject([
      ['1', '5'],
      [{ isNotice: false, text: expect.stringMatching(/^Trasporto: .*tutte e due le righe/) }],
    ]);
    // The wrapper around execute is still in place: a new line sent again from here on would take
    // the work away once more.
    state.works.put(work);
    await phone.pull();
    await phone.sendAllThereIs();
    expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
  },
);

it('says that both lines are on the invoice that the office has made between the two', async () => {
  const { db, faults, gestures, sender } = phone;
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  faults.next({ kind: 'cut' }, 'PosFieldRemoveWorkProduct');
  await sendAll(sender, db);
  // With the removal cut, the invoice is made while 1 and 5 are both there. Nothing is taken off
  // afterwards; the issue has to say that both are on it.
  state.works.put({ ...state.works.get(workId)!, invoicedAt: '2026-03-06T09:00:00.000Z' });
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toMatchObject([
    ['1', '5'],
    [{ text: expect.stringMatching(/^Trasporto: .*fattura ci sono tutte e due le righe/) }],
  ]);
});

it.each(['the new line', 'both lines'])(
  'bills a service once when a colleague corrects %s meanwhile',
  async (which) => {
    const { db, faults, gestures, sender } = phone;
    const id = gestures.setServiceQuantity({ ...line, quantity: '5' });
    faults.next({ kind: 'cut' }, 'PosFieldRemoveWorkProduct');
    await sendAll(sender, db);
    // After the cut removal the cloud has 1 and 5. In this case the 1 becomes a colleague's 2 as
    // well, so neither id that the phone knows exists any more.
    if (which === 'both lines') {
      state.workLines.put({ ...state.workLines.get(line.replacesLineId)!, id: 'theirs as well', quantity: '2' });
      state.workLines.delete(line.replacesLineId);
    }
    state.workLines.put({ ...state.workLines.get(id)!, id: 'theirs', quantity: '3' });
    state.workLines.delete(id);
    await phone.sendAllThereIs();
    const asked = [{ text: expect.stringMatching('adesso è 3') }];
    // Only the colleague's 3 stays, which took the place of the new line; the 1, or the 2 made
    // from it, has gone.
    expect([await transport(), workQueueIssues(db)]).toMatchObject([['3'], asked]);
  },
);

it.each(['the technician', 'a colleague'])(
  'bills a service once when an older try arrives after %s has corrected it again',
  async (who) => {
    const { cloud, db, gestures, sender } = phone;
    const id = gestures.setServiceQuantity({ ...line, quantity: '5' });
    const { execute } = sender;
    let arriveLate: () => Promise<unknown> = async () => null;
    sender.execute = async (document, ...rest) => {
      if (document !== PosFieldAddWorkProductDocument) return execute(document, ...rest);
      // Only the first try is held back. The plain sender returns at once, so that later tries
      // reach the cloud.
      sender.execute = execute;
      // Keeps the request with its own variables and options, and so with its command id, to
      // deliver it past the phone later on.
      arriveLate = () => executorAs(cloud, 'bruno').execute(document, ...rest);
      throw new GraphqlRequestError('no answer within 20000ms', { timedOut: true });
    };
    await sendAll(sender, db);
    if (who === 'the technician') gestures.setServiceQuantity({ ...line, quantity: '3', replacesLineId: id });
    else {
      state.workLines.put({ ...state.workLines.get(line.replacesLineId)!, id: 'theirs', quantity: '3' });
      state.workLines.delete(line.replacesLineId);
    }
    await phone.sendAllThereIs();
    // The old try with 5 comes in when everything is settled. If the cloud took it for a new line,
    // the bill would show 3 and 5.
    await arriveLate();
    expect(await transport()).toEqual(['3']);
  },
);

it('bills a service once when a late try to put back one’s own quantity finds a colleague’s equal one', async () => {
  const { calls, cloud, db, faults, gestures, sender } = phone;
  // Corrects as a colleague would: the same line under a new id, with the old id gone.
  const correct = (id: string, [theirs, quantity]: [string, string]) => {
    state.workLines.put({ ...state.workLines.get(id)!, id: theirs, quantity });
    state.workLines.delete(id);
  };
  const id = gestures.setServiceQuantity({ ...line, quantity: '5' });
  faults.next({ kind: 'cut' }, 'PosFieldRemoveWorkProduct');
  await sendAll(sender, db);
  correct(id, ['theirs', '3']);
  await phone.sendAllThereIs();
  retryWorkQueueIssue(db, workQueueIssues(db)[0]!);

  // The command ids that have been sent so far. An addition under an id that isn't among them is
  // the one that puts the 5 back after the retry, and that is the one to hold up.
  const answered = calls.map(({ options }) => options.headers?.['x-command-id']).filter(Boolean);
  const { execute } = sender;
  let arriveLate: () => Promise<unknown> = async () => null;
  sender.execute = async (document, variables, options) => {
    const isNew = !answered.includes(options?.headers?.['x-command-id']);
    if (document !== PosFieldAddWorkProductDocument || !isNew) return execute(document, variables, options);
    sender.execute = execute;
    arriveLate = () => executorAs(cloud, 'bruno').execute(document, variables, options);
    throw new GraphqlRequestError('no answer within 20000ms', { timedOut: true });
  };
  await sendAll(sender, db);
  // The colleague's line now has the same 5 that the late request wants to add, so comparing
  // quantities can't tell whose it is. Two lines of 5 would be the mistake to catch.
  correct('theirs', ['theirs again', '5']);
  await phone.sendAllThereIs();
  await arriveLate();
  expect(await transport()).toEqual(['5']);
});

it('asks whoever has the work back when a colleague has corrected their new line meanwhile', async () => {
  const { db, gestures, sender } = phone;
  const work = state.works.get(workId)!;
  const id = gestures.setServiceQuantity({ ...line, quantity: '5' });
  const { execute } = sender;
  sender.execute = (document, ...rest) => {
    const isTaken = document === PosFieldRemoveWorkProductDocument;
    // The work goes away before the removal is passed on, so the cloud is left with 1 and 5.
    if (isTaken) state.works.put({ ...work, assignedStaffIds: ['dip-anna'] });
    return execute(document, ...rest);
  };
  await sendAll(sender, db);
  // Without this, the removal that is tried after the work has come back would take it away again.
  sender.execute = execute;
  state.workLines.put({ ...state.workLines.get(id)!, id: 'theirs', quantity: '3' });
  state.workLines.delete(id);
  state.works.put(work);
  await phone.pull();
  await phone.sendAllThereIs();
  const asked = [{ text: expect.stringMatching('adesso è 3') }];
  expect([await transport(), workQueueIssues(db)]).toMatchObject([['3'], asked]);
});

it('bills a service once when somebody has corrected both lines that a colleague had there for a while', async () => {
  const { db, gestures } = phone;
  const old = state.workLines.get(line.replacesLineId)!;
  state.workLines.put({ ...old, id: 'theirs', quantity: '2' });
  await phone.pull();
  gestures.setServiceQuantity({ ...line, quantity: '6' });
  // The phone has seen both lines and corrects each: 1 becomes 6 and the colleague's 2 becomes 5.
  // The later gesture is the one that has to win.
  gestures.setServiceQuantity({ ...line, quantity: '5', replacesLineId: 'theirs' });
  // Their phone has the network again.
  state.workLines.delete(old.id);
  await phone.sendAllThereIs();
  for (const issue of workQueueIssues(db)) retryWorkQueueIssue(db, issue);
  await phone.sendAllThereIs();
  expect([await transport(), workQueueIssues(db)]).toEqual([['5'], []]);
});

it('asks a colleague who has seen both lines about the one that was put back since', async () => {
  const { db, faults, gestures, sender } = phone;
  state.works.put({ ...state.works.get(workId)!, assignedStaffIds: ['dip-bruno', 'dip-anna'] });
  gestures.setServiceQuantity({ ...line, quantity: '5' });
  faults.next({ kind: 'cut' }, 'PosFieldRemoveWorkProduct');
  await sendAll(sender, db);
  // The second phone shares the cloud but has its own queue. It pulls while 1 and 5 are both
  // there, and its 3 replaces only the 1.
  const colleague = openPhoneWithCloud('anna', phone.cloud);
  await colleague.pull();
  const theirs = colleague.gestures.setServiceQuantity({ ...line, quantity: '3' });
  await colleague.sendAllThereIs();
  await phone.sendAllThereIs();
  retryWorkQueueIssue(db, workQueueIssues(db)[0]!);
  await phone.sendAllThereIs();
  expect(await transport()).toEqual(['5']);

  // This names the colleague's line of 3, which is no longer in the cloud since the retry put the
  // 5 back. The 7 must not be added beside that 5, so the question goes to the colleague's phone.
  colleague.gestures.setServiceQuantity({ ...line, quantity: '7', replacesLineId: theirs });
  await colleague.sendAllThereIs();
  const asked = [{ text: expect.stringMatching('adesso è 5') }];
  expect([await transport(), workQueueIssues(colleague.db)]).toMatchObject([['5'], asked]);
});
