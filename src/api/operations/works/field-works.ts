import { type AnswerOf, flag, listOf, orNull, text, textOrNull, value, wholeOf } from '../../fields-of';
import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../domain/json';
import type { AnswerValue, FieldWork } from '../../../domain/works/field-work';
import type { AssetType, ChecklistFieldKind, WorkStatus } from '../../schema-enums';
import { graphql, type OperationDocument } from '../../graphql-executor';
import { operation } from '../../operation';
import { capitalised } from './work-changes';

// What a technician's phone asks and tells about works, apart from what it needs the network for.

export const PosMyStaffMemberIdDocument = operation<{ locationId: string }>(
  'query PosMyStaffMemberId($locationId: ID!)',
)({ myStaffMemberId: value<string | null>({ $: 'locationId: $locationId' }) });

export const PosMyWorkBlockDocument = operation<{ locationId: string }>('query PosMyWorkBlock($locationId: ID!)')({
  myWorkBlock: { $: 'locationId: $locationId', blocked: flag, overdueWorkIds: listOf(text) },
});

export const PosFieldWorksWindowDocument = operation<{ locationId: string; filter: { from: string; to: string } }>(
  'query PosFieldWorksWindow($locationId: ID!, $filter: MyWorkFilterInput)',
)({
  myWorks: listOf({ $: 'locationId: $locationId, filter: $filter', id: text, updatedAt: text }),
});

export const PosFieldWorkDocument = operation<{ locationId: string; id: string }>(
  'query PosFieldWork($locationId: ID!, $id: ID!)',
)({
  work: orNull(
    wholeOf<FieldWork>({
      $: 'locationId: $locationId, id: $id',
      id: true,
      number: true,
      kind: true,
      title: true,
      businessId: true,
      locationId: true,
      status: true,
      priority: true,
      customerId: true,
      addressId: true,
      address: {
        label: true,
        street: true,
        houseNumber: true,
        postalCode: true,
        province: true,
        city: true,
        latitude: true,
        longitude: true,
      },
      contacts: {
        id: true,
        addressId: true,
        firstName: true,
        lastName: true,
        denomination: true,
        phone: true,
        email: true,
      },
      instructions: true,
      contractId: true,
      contract: { id: true, number: true, name: true },
      performedWork: true,
      plannedStartAt: true,
      plannedEndAt: true,
      receivedAt: true,
      tagIds: true,
      assignedStaffIds: true,
      assignedStaff: { id: true, firstName: true, lastName: true },
      createdAt: true,
      updatedAt: true,
      totalSeconds: true,
      customerSignerName: true,
      reportText: true,
      closeDeadlineAt: true,
      closeBlocked: true,
      deadlineExtensions: {
        id: true,
        status: true,
        reason: true,
        note: true,
        newDeadlineAt: true,
        requestedAt: true,
        decidedAt: true,
      },
      notes: { id: true, body: true, inReport: true, authorUserId: true, authorName: true, createdAt: true },
      segments: {
        id: true,
        workId: true,
        staffMemberId: true,
        startAt: true,
        endAt: true,
        note: true,
        workProductId: true,
      },
      lines: {
        id: true,
        workId: true,
        productId: true,
        name: true,
        quantity: true,
        resolvedQuantity: true,
        imputedSeconds: true,
        quantityMode: true,
        uom: true,
        hourly: true,
        assetIds: true,
      },
      checklists: {
        templateId: true,
        name: true,
        source: true,
        perAsset: true,
        workProductIds: true,
        checklist: {
          fields: {
            fieldId: true,
            kind: true,
            label: true,
            required: true,
            options: true,
            min: true,
            max: true,
            unit: true,
            reportPhrases: true,
            answer: { value: true, outOfRange: true },
          },
        },
      },
      assetChecklists: {
        assetId: true,
        templateId: true,
        workProductId: true,
        checklist: { fields: { fieldId: true, answer: { value: true, outOfRange: true } } },
      },
      assetProgress: { expected: true, done: true, photos: true },
      expectedAssets: {
        assetId: true,
        code: true,
        shortLinkCode: true,
        productId: true,
        workProductId: true,
        scanned: true,
        destination: { kind: true, stockLocationId: true, customerId: true, addressId: true },
      },
    }),
  ),
});

export const PosFieldAssetsDocument = operation<{ locationId: string }>('query PosFieldAssets($locationId: ID!)')({
  assets: listOf({
    $: 'locationId: $locationId',
    id: text,
    code: textOrNull,
    shortLinkCode: textOrNull,
    productId: textOrNull,
    name: text,
    kind: text,
  }),
});

export const PosFieldWorkStatusDocument = operation<{ locationId: string; id: string }>(
  'query PosFieldWorkStatus($locationId: ID!, $id: ID!)',
)({
  work: orNull({ $: 'locationId: $locationId, id: $id', id: text, status: value<WorkStatus>() }),
});

const ANSWERED = { fieldId: text, answer: orNull({ value: value<AnswerValue>() }) };
const ANSWERED_WORK = {
  checklists: listOf({ checklist: { fields: listOf({ ...ANSWERED, kind: value<ChecklistFieldKind>() }) } }),
  assetChecklists: listOf({ assetId: text, checklist: { fields: listOf(ANSWERED) } }),
};

export const PosFieldWorkPhotosDocument = operation<{ locationId: string; id: string }>(
  'query PosFieldWorkPhotos($locationId: ID!, $id: ID!)',
)({
  work: orNull({ $: 'locationId: $locationId, id: $id', ...ANSWERED_WORK }),
});

/** Where a file goes, and what the form carries before it. */
const UPLOAD_FORM = {
  url: text,
  fields: listOf({ name: text, value: text }),
  /** What the file is called from then on. */
  key: text,
};
export interface UploadForm extends AnswerOf<typeof UPLOAD_FORM> {}

export const PosFieldUploadUrlDocument = operation<{
  businessId: string;
  contentType: string;
  size: number;
  type: AssetType;
}>('mutation PosFieldUploadUrl($businessId: ID!, $contentType: String!, $size: Int!, $type: AssetType!)')({
  getUploadUrl: { $: 'businessId: $businessId, contentType: $contentType, size: $size, type: $type', ...UPLOAD_FORM },
});

/** The variables are those of the queued command, which nobody types again here. */
type FieldCommand = OperationDocument<JsonObject, JsonObject>;

function fieldCommand(kind: CommandKind, selection = 'id'): FieldCommand {
  const name = capitalised(kind);
  return graphql(`mutation PosField${name}($locationId: ID!, $input: ${name}Input!) {
    ${kind}(locationId: $locationId, input: $input) { ${selection} }
  }`);
}

const fieldRemoval = (kind: CommandKind): FieldCommand =>
  graphql(`mutation PosField${capitalised(kind)}($locationId: ID!, $id: ID!) {
    ${kind}(locationId: $locationId, id: $id) { id }
  }`);

export const PosFieldChangeWorkStatusDocument = fieldCommand('changeWorkStatus');
export const PosFieldAddWorkSegmentDocument = fieldCommand('addWorkSegment');
export const PosFieldUpdateWorkSegmentDocument = fieldCommand('updateWorkSegment');
export const PosFieldDeleteWorkSegmentDocument = fieldRemoval('deleteWorkSegment');
export const PosFieldAddWorkProductDocument = fieldCommand('addWorkProduct');
export const PosFieldRemoveWorkProductDocument = fieldRemoval('removeWorkProduct');
export const PosFieldAddWorkNoteDocument = fieldCommand('addWorkNote');
export const PosFieldAnswerWorkChecklistDocument = fieldCommand('answerWorkChecklist', 'fields { fieldId }');
export const PosFieldAnswerWorkAssetChecklistDocument = fieldCommand('answerWorkAssetChecklist', 'assetId');
export const PosFieldRecordAssetScanDocument = fieldCommand('recordAssetScan', 'arrival');
export const PosFieldAddWorkProductAssetDocument = fieldCommand('addWorkProductAsset');
export const PosFieldSetWorkAssetDestinationDocument = fieldCommand('setWorkAssetDestination');
export const PosFieldSetWorkSignatureDocument = fieldCommand('setWorkSignature');
export const PosFieldRequestWorkDeadlineExtensionDocument = fieldCommand('requestWorkDeadlineExtension');
export const PosFieldPlaceAssetByCensusDocument = fieldCommand('placeAssetByCensus');
export const PosFieldCreateWorkDocument = fieldCommand('createWork');
