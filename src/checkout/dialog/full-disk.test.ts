import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startCardTerminal } from '../../../dev/devices/card-terminal/card-terminal';
import { CancelOrderDocument } from '../../api/operations/orders/orders';
import { cardAlerts } from '../../card/alerts/card-alert';
import { unregisteredCardTxs } from '../../card/alerts/unregistered-card-txs';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { readCardTerminals } from '../../store/catalogue/readers/tills';
import { atEachStatement, FailingDisk } from '../../store/db/failing-disk-fixture';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { readOrderPayments } from '../../store/payments/local-payment';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { flaggedCommands } from '../../sync/outbox/queue/outbox-queries';
import { setLocalOrderStatus } from '../../sync/send/discards/set-local-order-status';
import { openCheckout } from '../services/checkout-fixture';
import { Checkout } from './checkout';

type Till = Awaited<ReturnType<typeof openBill>>;

/** An order of 20 euros, its checkout, and a terminal where every card is good. */
async function openBill(disk: FailingDisk) {
  const terminal = await startCardTerminal();
  onTestFinished(() => terminal.stop());
  const till = await openCheckout({ disk });
  const { db, services } = till;
  const devices = readCardTerminals(db, 'porto').map((pos) => ({
    id: pos.id,
    payload: { ...pos, port: terminal.port },
  }));
  replaceCatalog(db, 'cardTerminal', 'porto', devices, '');
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 2000);
  await till.send();
  const onClose = vi.fn();
  const register = { onClose, onChanged: () => {}, onPrebillDiscard: () => {} };
  const checkout = new Checkout({ orderId, quick: null }, { db, locationId: 'porto', services, ...register });
  return { ...till, terminal, orderId, onClose, checkout };
}

/** Presses as somebody does who reads what the checkout says, until the bill is paid. */
async function payAll({ checkout, onClose }: Till, press: () => unknown): Promise<void> {
  await vi.waitFor(
    async () => {
      const { stage } = checkout.getState();
      if (stage.kind === 'stopped' && stage.canRetry) checkout.backToMethod();
      if (onClose.mock.calls.length === 0) await press();
      expect(onClose).toHaveBeenCalled();
    },
    { timeout: 5000, interval: 5 },
  );
}

/** A full disk can be read. */
const WRITES = /^\s*(INSERT|UPDATE|DELETE|COMMIT)/;

interface Way {
  begin?(till: Till): void;
  press(till: Till): unknown;
  /** In cents, as they are stored. */
  taken: readonly number[];
}

const confirm = ({ checkout }: Till) => checkout.confirm(checkout.view());

const WAYS: Record<string, Way> = {
  cash: { press: confirm, taken: [2000] },
  'a card': {
    begin({ checkout, terminal }) {
      checkout.pickMethod('card');
      terminal.next({ ends: 'approved' });
    },
    press: confirm,
    taken: [2000],
  },
  'a gift card': {
    begin({ checkout }) {
      checkout.showDocument();
      checkout.editGiftCard({ isChosen: true, code: 'REGA00000001' });
    },
    press: ({ checkout, sender }) => checkout.payByGiftCard(sender, checkout.view(), 2000),
    taken: [2000],
  },
  'two guests': {
    begin: ({ checkout }) => checkout.editAmount(() => ({ mode: 'equal_split', splitParts: '2', partsCovered: '1' })),
    press: confirm,
    taken: [1000, 1000],
  },
  // The dish was sent back since, and the bill only waits to be closed.
  'an earlier payment': {
    begin({ db, orderId, services, request }) {
      services.recordPayment(request(orderId, { mode: 'custom', amountInput: '15' }));
      doRemoveOrderItem(db, { orderId, itemId: readItems(db, orderId)[0]!.id });
    },
    press: ({ checkout }) => checkout.closeBill(checkout.view().bill),
    taken: [1500],
  },
};

/** What the till holds and what the guests have paid, once there is room again. */
function outcomeOf({ db, orderId, terminal, cloud }: Till) {
  return {
    taken: readOrderPayments(db, orderId).map(({ amountCents }) => amountCents),
    status: readOrder(db, orderId)!.status,
    charges: terminal.journal.length,
    unregistered: unregisteredCardTxs(db).length,
    giftCardCents: 5000 - cloud.state.giftCards.get('REGA00000001')!.balanceCents,
  };
}

const expected = (way: string) => ({
  taken: WAYS[way]!.taken,
  status: 'closed',
  charges: way === 'a card' ? 1 : 0,
  unregistered: 0,
  giftCardCents: way === 'a gift card' ? 2000 : 0,
});

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  cardAlerts.set([]);
});

it.each(['cash', 'a card', 'a gift card', 'an earlier payment'])(
  'a bill is paid once by %s, whatever can’t be written',
  async (way) => {
    const { begin, press } = WAYS[way]!;
    const prepare = async (disk: FailingDisk) => {
      const till = await openBill(disk);
      begin?.(till);
      return async () => {
        await payAll(till, () => press(till));
        disk.clear();
        expect(outcomeOf(till)).toEqual(expected(way));
      };
    };
    // The database itself tries each twice: two in a row fail.
    await atEachStatement(4, prepare, WRITES);
  },
  60_000,
);

/** The disk is full by the time that the money is taken. */
async function takeOnFullDisk(disk: FailingDisk, till: Till, { begin, press }: Way): Promise<void> {
  const { checkout, terminal } = till;
  begin?.(till);
  if (checkout.getState().selection.method === 'card') {
    press(till);
    await vi.waitFor(() => expect(terminal.journal).toHaveLength(1), { interval: 1 });
    disk.fill();
  } else {
    disk.fill();
    void press(till);
  }
  await vi.waitFor(() => {
    const { stage } = checkout.getState();
    expect(stage.kind === 'card' ? stage.progress : stage.kind).toBe('storing');
  });
}

it.each(['cash', 'a card', 'a gift card', 'two guests'])(
  'what %s paid while the disk was full is written as soon as there is room',
  async (way) => {
    const disk = new FailingDisk();
    const till = await openBill(disk);
    const { press } = WAYS[way]!;
    await takeOnFullDisk(disk, till, WAYS[way]!);
    disk.clear();
    await payAll(till, () => till.checkout.getState().stage.kind === 'amount' && press(till));
    expect(outcomeOf(till)).toEqual(expected(way));
  },
);

it.each(['cash', 'a card'])('what %s paid is asked about when a colleague gave up the bill meanwhile', async (way) => {
  const disk = new FailingDisk();
  const till = await openBill(disk);
  const { db, orderId, onClose, sender } = till;
  await takeOnFullDisk(disk, till, WAYS[way]!);
  const input = { locationId: 'porto', orderId, reconcile: { occurredAt: new Date().toISOString() } };
  await sender.execute(CancelOrderDocument, { input } as never);
  disk.clear();
  db.transaction(() => setLocalOrderStatus(db, orderId, 'canceled'));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(readOrderPayments(db, orderId).map(({ amountCents }) => amountCents)).toEqual([2000]);
  await till.send();
  expect(flaggedCommands(db).map(({ kind, rule }) => [kind, rule])).toEqual([['recordPayment', 'order_not_open']]);
});

it('lets nobody take again what the disk hasn’t written yet', async () => {
  const disk = new FailingDisk();
  const till = await openBill(disk);
  const { db, orderId, services } = till;
  await takeOnFullDisk(disk, till, WAYS['cash']!);
  // Somebody rang meanwhile, and the order was opened anew.
  till.checkout.leave();
  const register = { onClose: () => {}, onChanged: () => {}, onPrebillDiscard: () => {} };
  const again = new Checkout({ orderId, quick: null }, { db, locationId: 'porto', services, ...register });
  again.pickMethod('cash');
  again.confirm(again.view());
  // By now it would hold the money too.
  await new Promise((resolve) => setTimeout(resolve, 150));
  disk.clear();
  await vi.waitFor(() => expect(readOrder(db, orderId)?.status).toBe('closed'));
  expect(again.getState().stage.kind).toBe('amount');
  expect(readOrderPayments(db, orderId).map(({ amountCents }) => amountCents)).toEqual([2000]);
});
