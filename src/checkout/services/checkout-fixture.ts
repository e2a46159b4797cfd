import { executorAs } from '../../../dev/cloud/executor-as';
import { linesOfPieces } from '../../domain/payments/checkout/item-picks';
import { CASH_FORM } from '../../domain/payments/checkout/payment-form-fixture';
import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import { nextEqualSplitBase } from '../../domain/payments/equal-split';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { newId } from '../../platform/random/new-id';
import type { SkippedPreBillCause } from '../../print/pre-bills/pre-bill-alert';
import type { CourtesyCopyRequest } from '../../printers/copies/copy-request';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import type { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { orderTotals } from '../../store/orders/order-totals';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { doAddFreeItem } from '../../sync/gestures/prices/add-free-item';
import { sendAll } from '../../sync/send/send-passes';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { readBill } from '../dialog/bill';
import { amountToCharge } from '../rules/amount-modes';
import type { ReceiptEntry } from '../rules/local-receipt-job';
import { recordRequest, type PaymentRecordRequest, type RecordRequestFacts } from '../rules/record-request';
import type { CheckoutPrinting } from './checkout-printing';
import { createCheckoutServices } from './checkout-services';
import type { CheckoutTill } from './checkout-till';
import { equalSplitOf } from './order-money';

const QUEUED = { status: 'queued', printerId: 'printer' } as const;
/** The first till of the osteria by the port, which prints its own receipts, and what comes out of it. */
export async function openCheckout({
  printing,
  openCashDrawer,
  disk,
}: {
  printing?: Partial<CheckoutPrinting>;
  openCashDrawer?: CheckoutTill['openCashDrawer'];
  disk?: FailingDisk;
} = {}) {
  await loadAtRestKey(memoryKeyStore());
  const till = openTillWithCloud(openTillDb(':memory:', undefined, disk?.open));
  const { db, cloud, sender } = till;
  const executor = executorAs(cloud, 'marta');
  await syncCatalog(executor, db, 'porto');
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' });

  const receipts: ReceiptEntry[] = [];
  const copies: CourtesyCopyRequest[] = [];
  const skippedPreBills: SkippedPreBillCause[] = [];
  const drawer = { openings: 0 };
  const services = createCheckoutServices({
    db,
    locationId: 'porto',
    online: true,
    openCashDrawer: openCashDrawer ?? (() => void drawer.openings++),
    printing: {
      emitReceipt: (entry) => (receipts.push(entry), QUEUED),
      printCopy: (request) => (copies.push(request), QUEUED),
      copyRoute: () => ({ ok: true, departmentId: 'department', printerId: 'printer', copies: 1 }),
      noteSkippedPreBill: (cause) => void skippedPreBills.push(cause),
      isHubSilent: () => false,
      ...printing,
    },
  });

  /** What the checkout makes of its form. */
  function request(
    orderId: string,
    form: Partial<PaymentFormValues> = {},
    facts: Partial<RecordRequestFacts> = {},
  ): PaymentRecordRequest {
    const { totalCents } = orderTotals(db, orderId);
    const remainingCents = services.remainingCents(orderId, totalCents);
    const equalSplit = nextEqualSplitBase(equalSplitOf(db, orderId, totalCents), { unlocked: false, remainingCents });
    const values = { ...CASH_FORM, ...form };
    const { dishes } = readBill(db, orderId);
    const priced = dishes.map(({ dish }) => dish);
    const result = recordRequest({
      orderId,
      locationId: 'porto',
      values: { ...values, items: linesOfPieces(values.items, dishes) },
      options: { idempotencyKey: newId(), terminalId: 'porto-cassa-1', remainingCents, equalSplit },
      askedCents: amountToCharge(values, priced, remainingCents, equalSplit),
      card: null,
      ...facts,
    });
    if (!result.ok) throw new Error(result.rule);
    return result.request;
  }

  return {
    ...till,
    executor,
    services,
    receipts,
    copies,
    skippedPreBills,
    drawer,
    request,

    sell: (orderId: string, name: string, unitPriceCents: number, vatRateBasisPoints = 1000, quantity = 1) =>
      doAddFreeItem(db, { orderId, name, unitPriceCents, vatRateBasisPoints, quantity }),

    /** Sends everything that is queued, and answers how often the cloud didn't take it. */
    async send(): Promise<number> {
      for (let failures = 0; ;) {
        const { sent, ...others } = await sendAll(sender, db);
        failures += Object.values(others).reduce((sum, count) => sum + count, 0);
        if (sent === 0) return failures;
      }
    },
  };
}

export type Checkout = Awaited<ReturnType<typeof openCheckout>>;
