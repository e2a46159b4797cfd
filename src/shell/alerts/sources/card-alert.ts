import { useUnregisteredCardAlert } from '../../../card/alerts/use-unregistered-card-alert';
import { recordUnregisteredCard } from '../../../checkout/card/record-unregistered-card';
import { createCheckoutServices } from '../../../checkout/services/checkout-services';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { useTill } from '../../../ui/navigation/till';

export function useCardAlertEntry(): AlertEntry | null {
  const { db, engine, locationId } = useTill();
  return useUnregisteredCardAlert((txId) => {
    const services = createCheckoutServices({ db, locationId, online: engine.status().online });
    const answer = recordUnregisteredCard(db, services, locationId, txId);
    return answer.ok ? null : answer.reason;
  });
}
