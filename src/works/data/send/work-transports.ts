import * as works from '../../../api/operations/works/field-works';
import type { KindWith } from '../../../domain/commands/command-kinds';

/** How the cloud is told each thing that a technician does. */
export const WORK_TRANSPORTS = {
  changeWorkStatus: works.PosFieldChangeWorkStatusDocument,
  addWorkSegment: works.PosFieldAddWorkSegmentDocument,
  updateWorkSegment: works.PosFieldUpdateWorkSegmentDocument,
  deleteWorkSegment: works.PosFieldDeleteWorkSegmentDocument,
  addWorkProduct: works.PosFieldAddWorkProductDocument,
  removeWorkProduct: works.PosFieldRemoveWorkProductDocument,
  addWorkNote: works.PosFieldAddWorkNoteDocument,
  answerWorkChecklist: works.PosFieldAnswerWorkChecklistDocument,
  answerWorkAssetChecklist: works.PosFieldAnswerWorkAssetChecklistDocument,
  recordAssetScan: works.PosFieldRecordAssetScanDocument,
  addWorkProductAsset: works.PosFieldAddWorkProductAssetDocument,
  setWorkAssetDestination: works.PosFieldSetWorkAssetDestinationDocument,
  setWorkSignature: works.PosFieldSetWorkSignatureDocument,
  requestWorkDeadlineExtension: works.PosFieldRequestWorkDeadlineExtensionDocument,
  placeAssetByCensus: works.PosFieldPlaceAssetByCensusDocument,
  /** Two steps: an address, and the file itself. */
  uploadWorkMedia: 'upload',
  createWork: works.PosFieldCreateWorkDocument,
} as const satisfies Record<KindWith<'fieldWork'>, unknown>;

export type WorkCommandKind = keyof typeof WORK_TRANSPORTS;
