import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../domain/json';
import type { FieldAnswer, FieldChecklistField, FieldWork } from '../../../domain/works/field-work';
import type { AssetType, WorkStatus } from '../../schema-enums';
import { graphql, type OperationDocument } from '../../graphql-executor';
import { operation } from '../../operation';

// What a technician's phone asks and tells about works, apart from what it needs the network for.

export const PosMyStaffMemberIdDocument = operation<{ myStaffMemberId: string | null }, { locationId: string }>(
  'query PosMyStaffMemberId($locationId: ID!)',
  { myStaffMemberId: { $: 'locationId: $locationId' } },
);

export const PosMyWorkBlockDocument = operation<
  { myWorkBlock: { blocked: boolean; overdueWorkIds: string[] } },
  { locationId: string }
>('query PosMyWorkBlock($locationId: ID!)', {
  myWorkBlock: { $: 'locationId: $locationId', blocked: true, overdueWorkIds: true },
});

export const PosFieldWorksWindowDocument = operation<
  { myWorks: { id: string; updatedAt: string }[] },
  { locationId: string; filter: { from: string; to: string } }
>('query PosFieldWorksWindow($locationId: ID!, $filter: MyWorkFilterInput)', {
  myWorks: { $: 'locationId: $locationId, filter: $filter', id: true, updatedAt: true },
});

export const PosFieldWorkDocument = operation<{ work: FieldWork | null }, { locationId: string; id: string }>(
  'query PosFieldWork($locationId: ID!, $id: ID!)',
  {
    work: {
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
    },
  },
);

export interface AssetOfLocation {
  id: string;
  code: string | null;
  shortLinkCode: string | null;
  productId: string | null;
  name: string;
  kind: string;
}

export const PosFieldAssetsDocument = operation<{ assets: AssetOfLocation[] }, { locationId: string }>(
  'query PosFieldAssets($locationId: ID!)',
  {
    assets: {
      $: 'locationId: $locationId',
      id: true,
      code: true,
      shortLinkCode: true,
      productId: true,
      name: true,
      kind: true,
    },
  },
);

export const PosFieldWorkStatusDocument = operation<
  { work: { id: string; status: WorkStatus } | null },
  { locationId: string; id: string }
>('query PosFieldWorkStatus($locationId: ID!, $id: ID!)', {
  work: { $: 'locationId: $locationId, id: $id', id: true, status: true },
});

interface AnsweredField extends Pick<FieldChecklistField, 'fieldId' | 'kind'> {
  answer: Pick<FieldAnswer, 'value'> | null;
}

interface AnsweredWork {
  checklists: readonly { checklist: { fields: readonly AnsweredField[] } }[];
}

export const PosFieldWorkPhotosDocument = operation<{ work: AnsweredWork | null }, { locationId: string; id: string }>(
  'query PosFieldWorkPhotos($locationId: ID!, $id: ID!)',
  {
    work: {
      $: 'locationId: $locationId, id: $id',
      checklists: { checklist: { fields: { fieldId: true, kind: true, answer: { value: true } } } },
    },
  },
);

/** Where a file goes, and what the form carries before it. */
export interface UploadForm {
  url: string;
  fields: { name: string; value: string }[];
  /** What the file is called from then on. */
  key: string;
}

export const PosFieldUploadUrlDocument = operation<
  { getUploadUrl: UploadForm },
  { businessId: string; contentType: string; size: number; type: AssetType }
>('mutation PosFieldUploadUrl($businessId: ID!, $contentType: String!, $size: Int!, $type: AssetType!)', {
  getUploadUrl: {
    $: 'businessId: $businessId, contentType: $contentType, size: $size, type: $type',
    url: true,
    fields: { name: true, value: true },
    key: true,
  },
});

/** The variables are those of the queued command, which nobody types again here. */
type FieldCommand = OperationDocument<JsonObject, JsonObject>;

const capitalised = (kind: CommandKind) => kind[0]!.toUpperCase() + kind.slice(1);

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
