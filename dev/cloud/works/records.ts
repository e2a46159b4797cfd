import type {
  AssetPlacementKind,
  ChecklistFieldKind,
  QuantityMode,
  WorkDeadlineExtensionReason,
  WorkDeadlineExtensionStatus,
  WorkKind,
  WorkPriority,
  WorkStatus,
} from '../../../src/api/schema-enums';
import { Records } from '../records';

/** Somebody who works at a location, with an account of their own or without one. */
export interface StaffMemberRecord {
  readonly id: string;
  readonly locationId: string;
  readonly userId: string | null;
  readonly firstName: string | null;
  readonly lastName: string | null;
  readonly active: boolean;
}

/** A job at a customer's, or a task of the house. */
export interface WorkRecord {
  readonly id: string;
  readonly locationId: string;
  readonly number: number;
  readonly kind: WorkKind;
  readonly title: string | null;
  readonly instructions: string | null;
  readonly performedWork: string | null;
  readonly status: WorkStatus;
  readonly priority: WorkPriority;
  readonly customerId: string | null;
  readonly addressId: string | null;
  readonly contractId: string | null;
  readonly plannedStartAt: string | null;
  readonly plannedEndAt: string | null;
  readonly receivedAt: string | null;
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly doneAt: string | null;
  readonly invoicedAt: string | null;
  readonly tagIds: readonly string[];
  readonly assignedStaffIds: readonly string[];
  readonly remindDaysBefore: number | null;
  readonly checklistTemplateId: string | null;
  readonly notes: readonly WorkNote[];
  readonly extensions: readonly DeadlineExtensionRecord[];
  readonly assets: readonly WorkAsset[];
  readonly signature: { readonly signerName: string; readonly key: string | null } | null;
}

export interface WorkNote {
  readonly id: string;
  readonly body: string;
  readonly inReport: boolean;
  readonly authorUserId: string;
  readonly createdAt: string;
}

export interface DeadlineExtensionRecord {
  readonly id: string;
  readonly status: WorkDeadlineExtensionStatus;
  readonly reason: WorkDeadlineExtensionReason;
  readonly note: string | null;
  readonly newDeadlineAt: string | null;
  readonly requestedAt: string;
  readonly decidedAt: string | null;
}

/** An asset that a work has to do with. It belongs to a service, whichever line stands for that at the moment. */
export interface WorkAsset {
  readonly assetId: string;
  readonly serviceId: string | null;
  readonly scanned: boolean;
  readonly destination: AssetDestination | null;
}

export interface AssetDestination {
  readonly kind: AssetPlacementKind;
  readonly stockLocationId: string | null;
  readonly customerId: string | null;
  readonly addressId: string | null;
}

export interface SegmentRecord {
  readonly id: string;
  readonly workId: string;
  readonly staffMemberId: string;
  readonly startAt: string;
  readonly endAt: string;
  readonly note: string | null;
  readonly workProductId: string | null;
}

export interface WorkLineRecord {
  readonly id: string;
  readonly workId: string;
  readonly serviceId: string;
  readonly quantityMode: QuantityMode;
  /** Decimal text; null where the hours on the line count. */
  readonly quantity: string | null;
  /** Paid with the work's contract. */
  readonly included: boolean;
  /** The line whose hours beyond the contract's package this one bills. */
  readonly splitFromId: string | null;
}

/** What the business does at its customers', on the price list for works. */
export interface WorkServiceRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly uom: string | null;
  readonly hourly: boolean;
  readonly unitPriceCents: number | null;
  /** Whole percent. */
  readonly vatRate: number;
  readonly checklistTemplateId: string | null;
  /** Its checklist is asked for every asset. */
  readonly perAsset: boolean;
}

export interface ContractRecord {
  readonly id: string;
  readonly locationId: string;
  readonly number: string;
  readonly name: string;
  readonly customerId: string;
  /** The package of hours that it pays for. */
  readonly hours: number | null;
}

export interface WorkTagRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly color: string | null;
  readonly order: number;
}

export interface ChecklistTemplateRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly archivedAt: string | null;
  readonly updatedAt: string;
  readonly fields: readonly ChecklistFieldRecord[];
}

export interface ChecklistFieldRecord {
  readonly id: string;
  readonly kind: ChecklistFieldKind;
  readonly label: string;
  readonly required: boolean;
  readonly options: readonly string[];
  readonly min: string | null;
  readonly max: string | null;
  readonly unit: string | null;
  readonly reportPhrases: Readonly<Record<string, string>> | null;
}

/** The id says what was answered: see `answerId`. */
export interface ChecklistAnswerRecord {
  readonly id: string;
  readonly workId: string;
  readonly assetId: string | null;
  readonly serviceId: string | null;
  readonly templateId: string;
  readonly fieldId: string;
  /** The question as it was when it was answered. */
  readonly field: ChecklistFieldRecord;
  readonly value: string | readonly string[];
}

export interface AssetScanRecord {
  readonly id: string;
  readonly assetId: string;
  readonly workId: string | null;
}

/** What customers find in their inbox. */
export interface EmailRecord {
  readonly id: string;
  readonly to: string;
  readonly subject: string;
  readonly body: string;
}

export const workRecords = () => ({
  staffMembers: new Records<StaffMemberRecord>(),
  works: new Records<WorkRecord>(),
  workSegments: new Records<SegmentRecord>(),
  workLines: new Records<WorkLineRecord>(),
  workServices: new Records<WorkServiceRecord>(),
  workTags: new Records<WorkTagRecord>(),
  contracts: new Records<ContractRecord>(),
  checklistTemplates: new Records<ChecklistTemplateRecord>(),
  checklistAnswers: new Records<ChecklistAnswerRecord>(),
  assetScans: new Records<AssetScanRecord>(),
  emails: new Records<EmailRecord>(),
});
