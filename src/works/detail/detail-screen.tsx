import { useCallback, useState } from 'react';
import type { WorkCustomerItem } from '../../api/operations/works/work-customers';
import type { PermissionKey } from '../../domain/permission-keys';
import type { WorkCapabilities } from '../../domain/works/capabilities';
import type { FieldWork } from '../../domain/works/field-work';
import { useFieldWork } from '../data/on-device/use-field-works';
import { CardDetail } from './card/card-detail';
import { OfficeDetail } from './office/office-detail';

interface DetailScreenProps {
  timeZone: string;
  workId: string;
  caps: WorkCapabilities;
  permissions: readonly PermissionKey[];
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
}

/** One work: its technician's own, or as the cloud has it. */
export function DetailScreen({ permissions, ...view }: DetailScreenProps) {
  const local = useFieldWork(view.workId);
  // The office may give the work to whoever is writing in it right now, or to somebody else: the page waits until they are
  // done.
  const [held, setHeld] = useState<{ isCard: boolean; local: FieldWork | null } | null>(null);
  const shown = local ?? held?.local ?? null;
  const isCard = held?.isCard ?? (shown !== null && shown.kind !== 'TASK');
  const onHold = useCallback((isHeld: boolean) => setHeld(isHeld ? { isCard, local: shown } : null), [isCard, shown]);
  if (isCard && shown) return <CardDetail key={shown.id} {...view} work={shown} onHold={onHold} />;
  return <OfficeDetail {...view} permissions={permissions} local={shown} onHold={onHold} />;
}
