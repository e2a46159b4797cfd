import { printPrebillAndDiscard } from '../../../checkout/services/pre-bill-actions';
import { sendUnsentLines } from '../../../orders/send-unsent-lines';
import { log } from '../../../platform/log';
import type { UserId } from '../../../store/permissions/ids';
import type { RegisterPage } from '../register-page';

const TITLE = 'Preconto';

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
    if (sendsUnsent) sendUnsentLines(db, printedId);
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
    const reason = error instanceof Error ? error.message : '';
    page.explain(TITLE, reason || 'Non è stato possibile stampare il preconto. Riprova.');
  }
}
