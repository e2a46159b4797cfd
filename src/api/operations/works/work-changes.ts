import { fieldsOf, type FieldsText, listOf, text, value } from '../../fields-of';
import type { QuantityMode, WorkKind, WorkPriority, WorkStatus } from '../../schema-enums';
import { graphql, type OperationDocument } from '../../graphql-executor';
import { operation } from '../../operation';
import type { WorkRecurrenceRuleInput } from './work-planning';
import { NOTE } from './works';

export const capitalised = (name: string) => name[0]!.toUpperCase() + name.slice(1);

/** The root field `name` with an input of the same name, sent as Pos… Called twice, for only the input is to be typed. */
const change =
  <Input extends object>() =>
  <Name extends string, Answer>(
    name: Name,
    selection: FieldsText<Answer>,
  ): OperationDocument<Record<Name, Answer>, { locationId: string; input: Input }> =>
    graphql(`mutation Pos${capitalised(name)}($locationId: ID!, $input: ${capitalised(name)}Input!) {
      ${name}(locationId: $locationId, input: $input) { ${selection} }
    }`);

function changeById<Name extends string, Answer>(
  name: Name,
  selection: FieldsText<Answer>,
): OperationDocument<Record<Name, Answer>, { locationId: string; id: string }> {
  return graphql(`mutation Pos${capitalised(name)}($locationId: ID!, $id: ID!) {
    ${name}(locationId: $locationId, id: $id) { ${selection} }
  }`);
}

const WORK = fieldsOf({ id: text, status: value<WorkStatus>() });
/** A period of hours or a line, and the work it belongs to. */
const PART = fieldsOf({ id: text, workId: text });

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

export const PosCreateWorkDocument = change<CreateWorkInput>()('createWork', WORK);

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

export const PosUpdateWorkDocument = change<UpdateWorkInput>()('updateWork', WORK);
export const PosCancelWorkDocument = changeById('cancelWork', WORK);

export interface ChangeWorkStatusInput {
  id: string;
  status: WorkStatus;
}

export const PosChangeWorkStatusDocument = change<ChangeWorkStatusInput>()('changeWorkStatus', WORK);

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

export const PosRecordWorkDocument = change<RecordWorkInput>()('recordWork', WORK);

export interface AddWorkSegmentInput {
  workId: string;
  startAt: string;
  endAt: string;
  staffMemberId?: string;
  workProductId?: string;
  note?: string;
}

export const PosAddWorkSegmentDocument = change<AddWorkSegmentInput>()('addWorkSegment', PART);

export interface UpdateWorkSegmentInput {
  id: string;
  startAt?: string;
  endAt?: string;
  workProductId?: string;
}

export const PosUpdateWorkSegmentDocument = change<UpdateWorkSegmentInput>()('updateWorkSegment', PART);
export const PosDeleteWorkSegmentDocument = changeById('deleteWorkSegment', PART);

export interface AddWorkProductInput {
  workId: string;
  productId: string;
  quantityMode: QuantityMode;
  quantity?: string;
}

export const PosAddWorkProductDocument = change<AddWorkProductInput>()('addWorkProduct', PART);
export const PosRemoveWorkProductDocument = changeById('removeWorkProduct', PART);
export const PosSplitWorkProductAtHourBankDocument = changeById('splitWorkProductAtHourBank', PART);

export interface AddWorkNoteInput {
  /** The work's. */
  id: string;
  body: string;
}

export const PosAddWorkNoteDocument = change<AddWorkNoteInput>()(
  'addWorkNote',
  fieldsOf({ id: text, notes: listOf(NOTE) }),
);

/** Queues the report for the customer's inbox; it may be asked for again. */
export const PosSendMyWorkReportDocument = operation<{ locationId: string; workId: string }>(
  'mutation PosSendMyWorkReport($locationId: ID!, $workId: ID!)',
)({ sendMyWorkReport: value<boolean>({ $: 'locationId: $locationId, workId: $workId' }) });

export interface GivenAnswer {
  fieldId: string;
  value: string | readonly string[] | null;
}

export interface AnswerWorkChecklistInput {
  workId: string;
  answers: readonly GivenAnswer[];
}

export const PosAnswerWorkChecklistDocument = change<AnswerWorkChecklistInput>()(
  'answerWorkChecklist',
  fieldsOf({ fields: listOf({ fieldId: text }) }),
);

export interface CreateRecurringWorksInput {
  rule: WorkRecurrenceRuleInput;
  template: Pick<
    CreateWorkInput,
    'assignedStaffIds' | 'checklistTemplateId' | 'instructions' | 'remindDaysBefore' | 'title'
  >;
}

export const PosCreateRecurringWorksDocument = change<CreateRecurringWorksInput>()(
  'createRecurringWorks',
  fieldsOf(listOf({ id: text })),
);
