import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { RemoteLine, RemoteSegment, RemoteWork } from '../../../api/operations/works/works';
import type { PermissionKey } from '../../../domain/permission-keys';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import type { FieldWork } from '../../../domain/works/field-work';

export interface OfficeView {
  timeZone: string;
  workId: string;
  caps: WorkCapabilities;
  permissions: readonly PermissionKey[];
  /** Empty until they are read. */
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
  /** The device's copy. */
  local: FieldWork | null;
  /** Told whether something is open or typed here that another page in its place would lose. */
  onHold: (isHeld: boolean) => void;
}

export interface ShownWork extends OfficeView {
  work: RemoteWork;
  /** Reads the work again; never fails. */
  reload: () => Promise<void>;
}

export type OfficeDialog =
  | { kind: 'record'; markDone: boolean }
  | { kind: 'editLine'; line: RemoteLine }
  | { kind: 'hours'; segment: RemoteSegment }
  | { kind: 'addLine' | 'customer' | 'more' | 'extension' | 'skip' };
