import { expect, it } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { attachCardTx, markPaymentRefused, recordLocalPayment } from '../../store/payments/local-payment';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { raiseUnregisteredCardMarker } from '../../store/settings/unregistered-card-marker';
import { writeSetting } from '../../store/settings/settings';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { cardTxById, writeCardTx, type CardTx } from '../ledger/card-tx';
import { beginCardTx, recoverOnBoot } from '../ledger/card-tx-moves';
import { dismissUnregisteredCardTx, unclearCardTxs, unregisteredCardTxs } from './unregistered-card-txs';

function charge(db: LocalDb, facts: Partial<CardTx> = {}): string {
  const begun = beginCardTx(db, { posId: 'pos', orderId: 'order', amountCents: 1250, paymentId: 'first' });
  if (!begun.ok) throw new Error(begun.reason);
  writeCardTx(db, { ...begun.tx, state: 'approved', ...facts });
  return begun.tx.id;
}

function pay(db: LocalDb, id: string): void {
  const facts = { orderId: 'order', locationId: 'here', amountCents: 1250, method: 'card', emissionType: 'receipt' };
  recordLocalPayment(db, { id, ...facts, customerId: null, cardTxId: null, lines: null } as never, '');
}

it.each<[string, (db: LocalDb, id: string) => void, object[]]>([
  ['without a payment', () => {}, [{ refusedRule: null }]],
  ['recorded after it', pay, []],
  ['for a payment recorded before', (db) => pay(db, 'first'), []],
  ['tied to a payment later', (db, id) => (pay(db, 'other'), void attachCardTx(db, 'other', id)), []],
  [
    'whose payment the cloud refuses',
    (db, id) => (pay(db, id), markPaymentRefused(db, id, 'order_not_open', 'command', '')),
    [{ refusedRule: 'order_not_open' }],
  ],
  [
    'about whose refused payment the till asks already',
    (db, id) => {
      const command = queued(db, 'order', { kind: 'recordPayment', state: 'flagged' });
      pay(db, id);
      markPaymentRefused(db, id, 'order_not_open', command, '');
    },
    [],
  ],
  ['given back', (db, id) => void charge(db, { kind: 'reversal', reversalOf: id }), []],
  [
    'that could not be given back',
    (db, id) => void charge(db, { kind: 'reversal', reversalOf: id, state: 'declined' }),
    [{}],
  ],
  ['older than this alert', (db) => writeSetting(db, SETTING_KEYS.unregisteredCardAfterRowid, '1'), []],
])('a charge %s', (_what, happens, listed) => {
  const db = openTillDb(':memory:');
  const id = charge(db);
  charge(db, { orderId: null });
  charge(db, { state: 'unknown' });
  // However far the marker has moved by then, nobody's money is passed over.
  raiseUnregisteredCardMarker(db);
  happens(db, id);
  raiseUnregisteredCardMarker(db);
  expect(unregisteredCardTxs(db)).toMatchObject(listed);
  expect(unregisteredCardTxs(db)).toHaveLength(listed.length);
});

it('a charge that somebody settles by hand', () => {
  const db = openTillDb(':memory:');
  const id = charge(db);
  expect([dismissUnregisteredCardTx(db, id, 'now'), dismissUnregisteredCardTx(db, id, 'later')]).toEqual([true, false]);
  expect(unregisteredCardTxs(db)).toEqual([]);
  expect(cardTxById(db, id)).toMatchObject({ state: 'approved', recordDismissedAt: 'now' });
});

it('asks about the card of a recorded payment only when the till went dark on the way to the terminal', () => {
  const db = openTillDb(':memory:');
  const unheard = { state: 'unknown', unknownReason: 'connection_lost' } as const;
  charge(db, unheard);
  const unrecorded = charge(db, { ...unheard, paymentId: null });
  const interrupted = charge(db, { state: 'preparing' });
  recoverOnBoot(db);
  expect(unclearCardTxs(db).map(({ id }) => id)).toEqual([unrecorded, interrupted]);
});
