import { useCustomer } from '../../customers/search/use-customer';
import { clockTime } from '../../domain/time/clock-time';
import type { CallRecord } from '../../store/calls/call-history';
import { customerLabel } from '../../store/customers/customer-label';
import { initialsOf } from '../../ui/pages/initials-of';
import { ListRow, type Badge } from '../../ui/pages/list/list-row';

const BADGES: Record<CallRecord['outcome'], readonly Badge[]> = {
  missed: [{ label: 'Persa', tone: 'danger' }],
  answered: [{ label: 'Risposta', tone: 'neutral' }],
};

interface HistoryRowProps {
  call: CallRecord;
  onPress: () => void;
}

export function HistoryRow({ call, onPress }: HistoryRowProps) {
  const { customerId, phoneNumber, at, outcome } = call;
  const customer = useCustomer(customerId);
  const label = customer && customerLabel(customer, customer.id);
  return (
    <ListRow
      lead={initialsOf(label ?? phoneNumber)}
      leadShape="circle"
      title={label ?? phoneNumber}
      sub={label && phoneNumber}
      right={clockTime(at)}
      badges={BADGES[outcome]}
      onPress={onPress}
    />
  );
}
