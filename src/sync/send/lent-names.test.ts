import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { ordersModule } from '../../../dev/cloud/orders/module';
import type { IdTokenResult } from '../../api/id-token';
import { APPROVED_KINDS, COMMAND_KINDS } from '../../domain/commands/command-kinds';
import { log } from '../../platform/log';
import { doSubmitOrder } from '../gestures/kitchen/submit-order';
import { doRemoveOrderItem } from '../gestures/lines/remove-item';
import { doUpdateItemQuantity } from '../gestures/lines/item-quantity';
import { doSetOrderItemModifiers } from '../gestures/modifiers/set-item-modifiers';
import { doUpdateItemPrice } from '../gestures/prices/update-price';
import type { LocalDb } from '../../store/local-db';
import { resumeParked, retryAsItWas, retryFlagged } from '../outbox/queue/command-moves';
import { setMakerReader, withSigner } from '../outbox/queue/enqueue';
import { flaggedCommands, hasSignedCommandsIn } from '../outbox/queue/outbox-queries';
import { openEvening } from './refusals/evening-fixture';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => setMakerReader(() => null));

const takeOff = (db: LocalDb, itemId: string, orderId: string) => doRemoveOrderItem(db, { orderId, itemId });

/** Luca, who waits tables, changes a dish that the kitchen has, and leaves. Marta, who manages, goes on. */
async function lucaLeaves(session: IdTokenResult, approvedBy: string | null = null, change: typeof takeOff = takeOff) {
  const evening = await openEvening();
  const { db, cloud, sender, orderId } = evening;
  const { execute } = sender;
  sender.signerToken = async () => session;
  sender.activeUserId = () => 'marta';
  sender.execute = async (document, variables, options) => {
    const caller = await options?.auth?.getIdToken();
    return caller
      ? executorAs(cloud, caller).execute(document, variables, options)
      : execute(document, variables, options);
  };
  doSubmitOrder(db, orderId);
  await evening.drain();
  setMakerReader(() => 'luca');
  withSigner(approvedBy, () => change(db, evening.octopus, orderId));
  expect(hasSignedCommandsIn(db, 'luca')).toBe(true);
  setMakerReader(() => 'marta');
  resumeParked(db);
  await evening.drain();
  resumeParked(db);
  await evening.drain();
  return { ...evening, totalCents: () => evening.serverOrder(orderId)!.totalCents };
}

const LUCA: IdTokenResult = { status: 'ok', idToken: 'luca' };

it.each([
  ['who has a session still', LUCA],
  ['whose session has ended', { status: 'noSession' } as const],
])('lends the rights of whoever is at work to no waiter %s, unless they say so', async (_who, session) => {
  const { db, asked, drain, totalCents } = await lucaLeaves(session);
  expect([asked(), totalCents()]).toEqual([['removeOrderItem permission_missing'], 2150]);
  // The office has asked for it.
  retryAsItWas(db, flaggedCommands(db)[0]!.id);
  await drain();
  expect([asked(), totalCents()]).toEqual([['removeOrderItem permission_missing'], 2150]);
  retryFlagged(db, flaggedCommands(db)[0]!.id);
  await drain();
  expect([asked(), totalCents()]).toEqual([[], 750]);
});

it('keeps no guest’s money waiting for that question', async () => {
  const { asked, drain, finish, orderId, serverOrder } = await lucaLeaves(LUCA);
  const paidCents = finish();
  await drain();
  expect(asked()).toEqual([]);
  expect(serverOrder(orderId)).toMatchObject({ status: 'closed', paidCents, totalCents: paidCents });
});

it('asks no second time about what somebody has approved who has left too', async () => {
  const { asked, totalCents } = await lucaLeaves({ status: 'noSession' }, 'elisa');
  expect([asked(), totalCents()]).toEqual([[], 750]);
});

it.each<[what: string, change: typeof takeOff, asked: string[]]>([
  ['quantity', (db, itemId) => doUpdateItemQuantity(db, itemId, 2), []],
  [
    'note',
    (db, itemId) =>
      void doSetOrderItemModifiers(db, { itemId, modifiers: [], printCorrection: false, note: 'senza sale' }),
    [],
  ],
  ['price', (db, itemId) => doUpdateItemPrice(db, itemId, 100), ['updateOrderItem permission_missing']],
])('lets a changed %s wait for whoever has left only where their rights are needed', async (_what, change, asked) => {
  const evening = await lucaLeaves({ status: 'noSession' }, null, change);
  expect(evening.asked()).toEqual(asked);
});

it('lends nobody’s rights for what takes more than the right to write orders', () => {
  const takesMore = COMMAND_KINDS.filter((kind) =>
    [ordersModule.Mutation?.[kind]?.needs].flat().some((need) => need?.startsWith('order.') && need !== 'order.write'),
  );
  const forgotten = takesMore.filter((kind) => !(APPROVED_KINDS as readonly string[]).includes(kind));
  expect(
    forgotten,
    'Mark them "approved" in command-kinds.ts: a waiter who leaves would have the manager’s rights',
  ).toEqual([]);
});

it('lets a gesture go by itself once its person has signed in again', async () => {
  const { db, sender, orderId, octopus, drain, asked } = await openEvening();
  doSubmitOrder(db, orderId);
  await drain();
  setMakerReader(() => 'marta');
  doRemoveOrderItem(db, { orderId, itemId: octopus });
  sender.signerToken = async () => ({ status: 'noSession' });
  sender.activeUserId = () => 'luca';
  await drain();
  expect(asked()).toEqual(['removeOrderItem permission_missing']);
  sender.activeUserId = () => 'marta';
  resumeParked(db);
  await drain();
  expect(asked()).toEqual([]);
});
