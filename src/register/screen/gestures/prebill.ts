import { orderedLines, printPrebillAndDiscard } from '../../../checkout/services/pre-bill-actions';
import { preBillFailure } from '../../../checkout/services/pre-bill-failure';
import { sendUnsentLines } from '../../../orders/send-unsent-lines';
import { log } from '../../../platform/log';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import { orderTotals } from '../../../store/orders/order-totals';
import type { UserId } from '../../../store/permissions/ids';
import type { RegisterPage } from '../register-page';

const TITLE = 'Preconto';

/** Asks whether the order may be given up, as it stands now. */
export function askPrebillDiscard(page: RegisterPage): void {
  const { db, orderId } = page;
  page.ask({
    kind: 'prebillDiscard',
    lines: orderedLines(db, orderId),
    totalCents: orderTotals(db, orderId).totalCents,
  });
}

/** Somebody has said yes to giving up an order with these lines. One that has changed since is asked about again. */
export function confirmPrebillDiscard(page: RegisterPage, lines: string): void {
  if (orderedLines(page.db, page.orderId) !== lines) return askPrebillDiscard(page);
  if (page.takeAnswer()) void runPrebill(page, 'discard');
}

/** Prints the bill before it is paid; "discard" also gives up the order, for one that nobody will pay here. */
export async function runPrebill(
  page: RegisterPage,
  action: 'print' | 'discard',
  approvedBy: UserId | null = null,
): Promise<void> {
  const { db, orderId } = page;
  const services = page.checkoutServices();
  if (!services || !page.prebillLock.press()) return;
  const sendsUnsent = page.layout.buttonOf('prebill')?.print?.sendUnsent === true;
  const printPreBill = (printedId: string) => {
    services.printPreBill(printedId);
    if (sendsUnsent) void onceDiskIsWell(() => sendUnsentLines(db, printedId));
  };
  let signer = approvedBy;
  const authorize = async (request: { gesture: 'discardOrder' }) => {
    const approved = signer ?? (await page.approve(request))?.signer ?? null;
    signer = null;
    return approved;
  };
  try {
    if (action === 'print') {
      printPreBill(orderId);
      if (sendsUnsent) page.changed();
      return;
    }
    const outcome = await printPrebillAndDiscard({ db, orderId, printPreBill, authorize });
    if (outcome.kind === 'discarded') return page.changed();
    page.prebillLock.release();
    if (outcome.kind === 'refused') page.explain(TITLE, outcome.reason);
  } catch (error) {
    page.prebillLock.release();
    log.error('cassa: preconto non stampato', error);
    page.explain(TITLE, preBillFailure(error));
  }
}
