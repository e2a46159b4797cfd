import { chargedGuest } from '../../../card/alerts/charged-guest';
import { overInvoicedText } from '../../../checkout/amount/paid-stage';
import type { LocalDb } from '../../../store/local-db';
import { excessOf } from '../../../sync/gestures/order/settled-order';
import { noteGivenBack } from '../../../sync/outbox/queue/command-moves';
import { ordersToGiveBackOn } from '../../../sync/outbox/queue/outbox-queries';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { formatEuro } from '../../../ui/kit/text/euro';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';

/** A receipt that was voided since has taken the money along. */
const readOverpaid = (db: LocalDb) =>
  ordersToGiveBackOn(db)
    .map(({ orderId, givenBackCents }) => {
      const { overpaidCents, overInvoicedCents } = excessOf(db, orderId);
      const cents = Math.max(0, overpaidCents - givenBackCents);
      return { orderId, guest: chargedGuest(db, orderId), cents, overInvoicedCents };
    })
    .filter(({ cents, overInvoicedCents }) => cents + overInvoicedCents > 0);

/** Somebody has to give the difference back, or have the invoice put right, until they have said so. */
export function useOverpaidAlertEntries(): AlertEntry[] {
  const { db } = useTill();
  return useStored(readOverpaid).map(({ orderId, guest, cents, overInvoicedCents }) => ({
    id: `overpaid:${orderId}`,
    label: cents > 0 ? `Da restituire ${formatEuro(cents)}` : 'Fattura a seguire troppo alta',
    count: 1,
    severity: 'danger',
    icon: 'banknote',
    detail: (
      <>
        <PosText>
          {`${guest}: il conto è sceso proprio mentre si chiudeva${cents > 0 ? ', e il cliente aveva già pagato tutto. Ridagli la differenza.' : '.'}`}
        </PosText>
        {overInvoicedCents > 0 && <PosText>{overInvoicedText(overInvoicedCents)}</PosText>}
        <PosButton label="Fatto" onPress={() => noteGivenBack(db, orderId, cents)} />
      </>
    ),
  }));
}
