import { useState } from 'react';
import type { WorkCustomerItem } from '../../api/operations/works/work-customers';
import type { PermissionKey } from '../../domain/permission-keys';
import type { WorkCapabilities } from '../../domain/works/capabilities';
import { useFieldWork } from '../data/on-device/use-field-works';
import { CardDetail } from './card/card-detail';
import { OfficeDetail } from './office/office-detail';

interface DetailScreenProps {
  locationId: string;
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
  // The office may give the work to whoever is writing in it right now: the page waits until they are done.
  const [isHeld, setHeld] = useState(false);
  if (local && local.kind !== 'TASK' && !isHeld) return <CardDetail key={local.id} {...view} work={local} />;
  return <OfficeDetail {...view} permissions={permissions} local={local} onHold={setHeld} />;
}
