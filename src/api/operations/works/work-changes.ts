import type { QuantityMode, WorkKind, WorkPriority, WorkStatus } from '../../schema-enums';
import { graphql } from '../../graphql-executor';
import { operation } from '../../operation';
import type { OperationDocument } from '../../graphql-executor';
import type { WorkRecurrenceRuleInput } from './work-planning';
import type { RemoteNote } from './works';

const capitalised = (name: string) => name[0]!.toUpperCase() + name.slice(1);

/** The root field `name` with an input of the same name, sent as Pos… */
function change<Name extends string, Input extends object, Answer>(
  name: Name,
  selection: string,
): OperationDocument<Record<Name, Answer>, { locationId: string; input: Input }> {
  return graphql(`mutation Pos${capitalised(name)}($locationId: ID!, $input: ${capitalised(name)}Input!) {
    ${name}(locationId: $locationId, input: $input) { ${selection} }
  }`);
}

function changeById<Name extends string, Answer>(
  name: Name,
  selection: string,
): OperationDocument<Record<Name, Answer>, { locationId: string; id: string }> {
  return graphql(`mutation Pos${capitalised(name)}($locationId: ID!, $id: ID!) {
    ${name}(locationId: $locationId, id: $id) { ${selection} }
  }`);
}

export interface ChangedWork {
  id: string;
  status: WorkStatus;
}

/** A period of hours or a line, and the work it belongs to. */
export interface ChangedPart {
  id: string;
  workId: string;
}

const WORK = 'id status';
const PART = 'id workId';

export interface CreateWorkInput {
  /** An intervention, unless it says otherwise. */
  kind?: WorkKind;
  title?: string;
  instructions?: string;
  plannedStartAt?: string;
  plannedEndAt?: string;
  customerId?: string;
  addressId?: string;
  priority?: WorkPriority;
  assignedStaffIds?: readonly string[];
  remindDaysBefore?: number;
  checklistTemplateId?: string;
}

export const PosCreateWorkDocument = change<'createWork', CreateWorkInput, ChangedWork>('createWork', WORK);

/** Only the fields that changed; null clears one. */
export interface UpdateWorkInput {
  id: string;
  title?: string | null;
  instructions?: string | null;
  performedWork?: string | null;
  plannedStartAt?: string | null;
  plannedEndAt?: string | null;
  addressId?: string | null;
  assignedStaffIds?: readonly string[];
  remindDaysBefore?: number | null;
  checklistTemplateId?: string | null;
}

export const PosUpdateWorkDocument = change<'updateWork', UpdateWorkInput, ChangedWork>('updateWork', WORK);
export const PosCancelWorkDocument = changeById<'cancelWork', ChangedWork>('cancelWork', WORK);

export interface ChangeWorkStatusInput {
  id: string;
  status: WorkStatus;
}

export const PosChangeWorkStatusDocument = change<'changeWorkStatus', ChangeWorkStatusInput, ChangedWork>(
  'changeWorkStatus',
  WORK,
);

export interface RecordWorkInput {
  workId: string;
  startAt?: string;
  endAt?: string;
  staffMemberId?: string;
  workProductId?: string;
  /** A service that the work has no line for yet. */
  productId?: string;
  note?: string;
  markDone?: true;
  performedWork?: string;
}

export const PosRecordWorkDocument = change<'recordWork', RecordWorkInput, ChangedWork>('recordWork', WORK);

export interface AddWorkSegmentInput {
  workId: string;
  startAt: string;
  endAt: string;
  staffMemberId?: string;
  workProductId?: string;
  note?: string;
}

export const PosAddWorkSegmentDocument = change<'addWorkSegment', AddWorkSegmentInput, ChangedPart>(
  'addWorkSegment',
  PART,
);

export interface UpdateWorkSegmentInput {
  id: string;
  startAt?: string;
  endAt?: string;
}

export const PosUpdateWorkSegmentDocument = change<'updateWorkSegment', UpdateWorkSegmentInput, ChangedPart>(
  'updateWorkSegment',
  PART,
);
export const PosDeleteWorkSegmentDocument = changeById<'deleteWorkSegment', ChangedPart>('deleteWorkSegment', PART);

export interface AddWorkProductInput {
  workId: string;
  productId: string;
  quantityMode: QuantityMode;
  quantity?: string;
}

export const PosAddWorkProductDocument = change<'addWorkProduct', AddWorkProductInput, ChangedPart>(
  'addWorkProduct',
  PART,
);
export const PosRemoveWorkProductDocument = changeById<'removeWorkProduct', ChangedPart>('removeWorkProduct', PART);
export const PosSplitWorkProductAtHourBankDocument = changeById<'splitWorkProductAtHourBank', ChangedPart>(
  'splitWorkProductAtHourBank',
  PART,
);

export interface AddWorkNoteInput {
  /** The work's. */
  id: string;
  body: string;
}

export const PosAddWorkNoteDocument = change<'addWorkNote', AddWorkNoteInput, { id: string; notes: RemoteNote[] }>(
  'addWorkNote',
  'id notes { id body authorUserId authorName createdAt }',
);

/** Queues the report for the customer's inbox; it may be asked for again. */
export const PosSendMyWorkReportDocument = operation<
  { sendMyWorkReport: boolean },
  { locationId: string; workId: string }
>('mutation PosSendMyWorkReport($locationId: ID!, $workId: ID!)', {
  sendMyWorkReport: { $: 'locationId: $locationId, workId: $workId' },
});

export interface GivenAnswer {
  fieldId: string;
  value: string | readonly string[] | null;
}

export interface AnswerWorkChecklistInput {
  workId: string;
  answers: readonly GivenAnswer[];
}

export const PosAnswerWorkChecklistDocument = change<
  'answerWorkChecklist',
  AnswerWorkChecklistInput,
  { fields: { fieldId: string }[] }
>('answerWorkChecklist', 'fields { fieldId }');

export interface CreateRecurringWorksInput {
  rule: WorkRecurrenceRuleInput;
  template: Pick<
    CreateWorkInput,
    'assignedStaffIds' | 'checklistTemplateId' | 'instructions' | 'remindDaysBefore' | 'title'
  >;
}

export const PosCreateRecurringWorksDocument = change<
  'createRecurringWorks',
  CreateRecurringWorksInput,
  { id: string }[]
>('createRecurringWorks', 'id');
