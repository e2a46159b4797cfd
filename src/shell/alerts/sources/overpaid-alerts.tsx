import { chargedGuest } from '../../../card/alerts/charged-guest';
import { overpaidCentsOf } from '../../../checkout/services/order-money';
import type { LocalDb } from '../../../store/local-db';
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
    .map(({ orderId, givenBackCents }) => ({
      orderId,
      guest: chargedGuest(db, orderId),
      cents: overpaidCentsOf(db, orderId) - givenBackCents,
    }))
    .filter(({ cents }) => cents > 0);

/** Somebody has to give the difference back, until they have said so. */
export function useOverpaidAlertEntries(): AlertEntry[] {
  const { db } = useTill();
  return useStored(readOverpaid).map(({ orderId, guest, cents }) => ({
    id: `overpaid:${orderId}`,
    label: `Da restituire ${formatEuro(cents)}`,
    count: 1,
    severity: 'danger',
    icon: 'banknote',
    detail: (
      <>
        <PosText>
          {`${guest}: il conto è sceso proprio mentre si chiudeva, e il cliente aveva già pagato tutto. Ridagli la differenza.`}
        </PosText>
        <PosButton label="Fatto" onPress={() => noteGivenBack(db, orderId, cents)} />
      </>
    ),
  }));
}
