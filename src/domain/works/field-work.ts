import type { Uom } from './units-of-measure';
import type { WorkStatus } from './work-status';

/**
 * One work as the cloud answers it and as the technician's phone keeps it, with what was done on site since. Identifiers
 * and instants are text, and so are quantities, with a decimal point.
 */
export interface FieldWork {
  id: string;
  number: number | null;
  kind: 'INTERVENTION' | 'TASK';
  title: string | null;
  businessId: string;
  locationId: string;
  status: WorkStatus;
  priority: 'low' | 'medium' | 'high';
  customerId: string | null;
  addressId: string | null;
  address: FieldAddress | null;
  contacts: readonly FieldContact[];
  instructions: string | null;
  contractId: string | null;
  contract: { id: string; number: string | null; name: string | null } | null;
  performedWork: string | null;
  plannedStartAt: string | null;
  plannedEndAt: string | null;
  receivedAt: string | null;
  tagIds: readonly string[];
  assignedStaffIds: readonly string[];
  assignedStaff: readonly { id: string; firstName: string | null; lastName: string | null }[];
  createdAt: string;
  updatedAt: string;
  /** What all time segments last together. */
  totalSeconds: number;
  customerSignerName: string | null;
  reportText: string | null;
  closeDeadlineAt: string | null;
  closeBlocked: boolean;
  deadlineExtensions: readonly FieldExtension[];
  notes: readonly FieldNote[];
  segments: readonly FieldSegment[];
  lines: readonly FieldLine[];
  checklists: readonly FieldChecklist[];
  assetChecklists: readonly FieldAssetChecklist[];
  assetProgress: { expected: number; done: number; photos: number };
  expectedAssets: readonly FieldExpectedAsset[];
}

export interface FieldAddress {
  label: string | null;
  street: string;
  houseNumber: string | null;
  postalCode: string | null;
  province: string | null;
  city: string | null;
  latitude: number | null;
  longitude: number | null;
}

export interface FieldContact {
  id: string;
  addressId: string | null;
  firstName: string | null;
  lastName: string | null;
  denomination: string | null;
  phone: string | null;
  email: string | null;
}

export type ExtensionReason =
  | 'BAD_WEATHER'
  | 'ILLNESS'
  | 'INJURY'
  | 'OTHER'
  | 'VACATION'
  | 'VEHICLE_BREAKDOWN'
  | 'WAITING_CUSTOMER'
  | 'WAITING_MATERIAL';

/** More time to close the work, as the technician asked the office for it. */
export interface FieldExtension {
  id: string;
  status: 'REQUESTED' | 'GRANTED' | 'REJECTED';
  reason: ExtensionReason;
  note: string | null;
  newDeadlineAt: string | null;
  requestedAt: string;
  decidedAt: string | null;
}

export interface FieldNote {
  id: string;
  body: string;
  inReport: boolean;
  authorUserId: string | null;
  authorName: string | null;
  createdAt: string;
}

/** Hours that somebody worked. */
export interface FieldSegment {
  id: string;
  workId: string;
  /** Empty for hours recorded on this phone, until the cloud has said whose they are. */
  staffMemberId: string;
  startAt: string;
  endAt: string;
  note: string | null;
  workProductId: string | null;
}

/** A service of the work. */
export interface FieldLine {
  id: string;
  workId: string;
  productId: string | null;
  name: string;
  quantity: string | null;
  resolvedQuantity: string | null;
  imputedSeconds: number;
  quantityMode: 'manual' | 'from_segments';
  uom: Uom | null;
  hourly: boolean;
  assetIds: readonly string[];
}

/** Stands where the key of a photo or a signature will be, until the file is uploaded. */
export interface MediaPlaceholder {
  $media: string;
}

type AnswerItem = string | MediaPlaceholder;
export type AnswerValue = AnswerItem | readonly AnswerItem[];

export interface FieldAnswer {
  value: AnswerValue;
  outOfRange: boolean;
}

export interface FieldChecklistField {
  fieldId: string;
  kind: 'CHOICE' | 'MULTI_CHOICE' | 'NUMBER' | 'PHOTO' | 'SIGNATURE' | 'TEXT' | 'YES_NO';
  label: string;
  required: boolean;
  options: readonly string[];
  min: string | null;
  max: string | null;
  unit: string | null;
  reportPhrases: Readonly<Record<string, string>> | null;
  answer: FieldAnswer | null;
}

export interface FieldChecklist {
  templateId: string;
  name: string;
  source: 'MANUAL' | 'SERVICE';
  /** To be answered once for every asset. */
  perAsset: boolean;
  /** The services that it belongs to. */
  workProductIds: readonly string[];
  checklist: { fields: readonly FieldChecklistField[] };
}

export interface FieldAssetChecklist {
  assetId: string;
  templateId: string;
  workProductId: string | null;
  checklist: { fields: readonly { fieldId: string; answer: FieldAnswer | null }[] };
}

export interface AssetDestination {
  kind: 'ADDRESS' | 'COORDINATES' | 'CUSTOMER' | 'SITE';
  stockLocationId: string | null;
  customerId: string | null;
  addressId: string | null;
}

export interface FieldExpectedAsset {
  assetId: string;
  code: string | null;
  shortLinkCode: string | null;
  productId: string | null;
  workProductId: string | null;
  scanned: boolean;
  destination: AssetDestination | null;
}

export const isOpenWork = ({ status }: Pick<FieldWork, 'status'>): boolean =>
  status !== 'done' && status !== 'canceled';
