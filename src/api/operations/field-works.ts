import type { CommandKind } from '../../domain/commands/command-kinds';
import type { JsonObject } from '../../domain/json';
import type { FieldChecklistField, FieldWork } from '../../domain/works/field-work';
import type { AssetType, WorkStatus } from '../schema-enums';
import { graphql } from '../graphql-executor';
import type { OperationDocument } from '../graphql-executor';

// What a technician's phone asks and tells about works, apart from what it needs the network for.

export const PosMyStaffMemberIdDocument = graphql<{ myStaffMemberId: string | null }, { locationId: string }>(`
  query PosMyStaffMemberId($locationId: ID!) {
    myStaffMemberId(locationId: $locationId)
  }
`);

export const PosMyWorkBlockDocument = graphql<
  { myWorkBlock: { blocked: boolean; overdueWorkIds: string[] } },
  { locationId: string }
>(`
  query PosMyWorkBlock($locationId: ID!) {
    myWorkBlock(locationId: $locationId) {
      blocked
      overdueWorkIds
    }
  }
`);

export const PosFieldWorksWindowDocument = graphql<
  { myWorks: { id: string; updatedAt: string }[] },
  { locationId: string; filter: { from: string; to: string } }
>(`
  query PosFieldWorksWindow($locationId: ID!, $filter: MyWorkFilterInput) {
    myWorks(locationId: $locationId, filter: $filter) {
      id
      updatedAt
    }
  }
`);

export const PosFieldWorkDocument = graphql<{ work: FieldWork | null }, { locationId: string; id: string }>(`
  query PosFieldWork($locationId: ID!, $id: ID!) {
    work(locationId: $locationId, id: $id) {
      id
      number
      kind
      title
      businessId
      locationId
      status
      priority
      customerId
      addressId
      address {
        label
        street
        houseNumber
        postalCode
        province
        city
        latitude
        longitude
      }
      contacts {
        id
        addressId
        firstName
        lastName
        denomination
        phone
        email
      }
      instructions
      contractId
      contract {
        id
        number
        name
      }
      performedWork
      plannedStartAt
      plannedEndAt
      receivedAt
      tagIds
      assignedStaffIds
      assignedStaff {
        id
        firstName
        lastName
      }
      createdAt
      updatedAt
      totalSeconds
      customerSignerName
      reportText
      closeDeadlineAt
      closeBlocked
      deadlineExtensions {
        id
        status
        reason
        note
        newDeadlineAt
        requestedAt
        decidedAt
      }
      notes {
        id
        body
        inReport
        authorUserId
        authorName
        createdAt
      }
      segments {
        id
        workId
        staffMemberId
        startAt
        endAt
        note
        workProductId
      }
      lines {
        id
        workId
        productId
        name
        quantity
        resolvedQuantity
        imputedSeconds
        quantityMode
        uom
        hourly
        assetIds
      }
      checklists {
        templateId
        name
        source
        perAsset
        workProductIds
        checklist {
          fields {
            fieldId
            kind
            label
            required
            options
            min
            max
            unit
            reportPhrases
            answer {
              value
              outOfRange
            }
          }
        }
      }
      assetChecklists {
        assetId
        templateId
        workProductId
        checklist {
          fields {
            fieldId
            answer {
              value
              outOfRange
            }
          }
        }
      }
      assetProgress {
        expected
        done
        photos
      }
      expectedAssets {
        assetId
        code
        shortLinkCode
        productId
        workProductId
        scanned
        destination {
          kind
          stockLocationId
          customerId
          addressId
        }
      }
    }
  }
`);

export interface AssetOfLocation {
  id: string;
  code: string | null;
  shortLinkCode: string | null;
  productId: string | null;
  name: string;
  kind: string;
}

export const PosFieldAssetsDocument = graphql<{ assets: AssetOfLocation[] }, { locationId: string }>(`
  query PosFieldAssets($locationId: ID!) {
    assets(locationId: $locationId) {
      id
      code
      shortLinkCode
      productId
      name
      kind
    }
  }
`);

export const PosFieldWorkStatusDocument = graphql<
  { work: { id: string; status: WorkStatus } | null },
  { locationId: string; id: string }
>(`
  query PosFieldWorkStatus($locationId: ID!, $id: ID!) {
    work(locationId: $locationId, id: $id) {
      id
      status
    }
  }
`);

interface AnsweredWork {
  checklists: readonly { checklist: { fields: readonly Pick<FieldChecklistField, 'fieldId' | 'kind' | 'answer'>[] } }[];
}

export const PosFieldWorkPhotosDocument = graphql<{ work: AnsweredWork | null }, { locationId: string; id: string }>(`
  query PosFieldWorkPhotos($locationId: ID!, $id: ID!) {
    work(locationId: $locationId, id: $id) {
      checklists {
        checklist {
          fields {
            fieldId
            kind
            answer {
              value
            }
          }
        }
      }
    }
  }
`);

/** Where a file goes, and what the form carries before it. */
export interface UploadForm {
  url: string;
  fields: { name: string; value: string }[];
  /** What the file is called from then on. */
  key: string;
}

export const PosFieldUploadUrlDocument = graphql<
  { getUploadUrl: UploadForm },
  { businessId: string; contentType: string; size: number; type: AssetType }
>(`
  mutation PosFieldUploadUrl($businessId: ID!, $contentType: String!, $size: Int!, $type: AssetType!) {
    getUploadUrl(businessId: $businessId, contentType: $contentType, size: $size, type: $type) {
      url
      fields {
        name
        value
      }
      key
    }
  }
`);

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
