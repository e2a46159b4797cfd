import { raiseCardAlert } from '../../card/alerts/card-alert';
import { chargedGuest } from '../../card/alerts/charged-guest';
import { formatCents } from '../../domain/money/cents';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { attachCardTx } from '../../store/payments/local-payment';
import type { CardStop } from './card-charge';
import { chargeCard, type CardRequest } from './charge-card';

/** The amount never came to the terminal, and nobody looks at this charge any more. */
const NEVER_ARRIVED: ReadonlySet<CardStop['code']> = new Set([
  'not_sent',
  'aborted',
  'unreachable',
  'not_reached',
  'terminal_busy',
  'no_terminal_selected',
  'amount_out_of_range',
]);

/** Charges a card for a payment that is recorded already. */
export async function chargeDetached(db: LocalDb, request: CardRequest & { paymentId: string }): Promise<void> {
  const { paymentId, amountCents } = request;
  const charge = await chargeCard(db, request);
  const cardTxId = charge.kind === 'approved' ? charge.stamp.cardTxId : charge.cardTxId;
  if (cardTxId) await onceDiskIsWell(() => attachCardTx(db, paymentId, cardTxId));
  if (charge.kind === 'approved') return;
  const { code } = charge;
  log.warn('cassa: carta non addebitata dopo l’incasso (attesa esito spenta)', { code, cardTxId });
  if (!NEVER_ARRIVED.has(code)) return;
  const guest = await onceDiskIsWell(() => chargedGuest(db, request.orderId));
  raiseCardAlert({
    title: `Carta non addebitata · ${guest}`,
    body: `L’incasso di ${formatCents(amountCents)} è registrato, ma il terminale non ha ricevuto l’importo: battilo sul terminale.`,
  });
}
