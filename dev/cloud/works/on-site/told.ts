import type { WorkDeadlineExtensionReason } from '../../../../src/api/schema-enums';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { DeadlineExtensionRecord } from '../records';
import { changeWork, openWork, refuseWork } from '../work';

interface NewNote {
  /** The work's. */
  id: string;
  noteId?: string | null;
  body: string;
  inReport: boolean;
}

export function addWorkNote({ locationId, input }: AtLocation & { input: NewNote }, context: CloudContext) {
  const { work } = openWork(context, locationId, input.id, 'report');
  const body = input.body.trim();
  if (!body) throw refuseWork('work_note_body_required');
  const id = input.noteId ?? context.clock.newId();
  const createdAt = context.nextInstant();
  const note = { id, body, inReport: input.inReport, authorUserId: context.user.id, createdAt };
  return changeWork(context, work, { notes: [...work.notes.filter((known) => known.id !== id), note] });
}

interface Signature {
  workId: string;
  signerName: string;
  signatureKey?: string | null;
}

export function setWorkSignature({ locationId, input }: AtLocation & { input: Signature }, context: CloudContext) {
  const { work } = openWork(context, locationId, input.workId, 'report');
  const signerName = input.signerName.trim();
  if (!signerName) throw refuseWork('work_signer_name_required');
  const key = input.signatureKey ?? null;
  if (key !== null && !context.state.files.get(key)?.content) throw refuseWork('work_media_missing');
  return changeWork(context, work, { signature: { signerName, key } });
}

interface ExtensionWanted {
  id: string;
  workId: string;
  reason: WorkDeadlineExtensionReason;
  note?: string | null;
}

export function requestExtension(
  { locationId, input }: AtLocation & { input: ExtensionWanted },
  context: CloudContext,
): DeadlineExtensionRecord {
  const { work } = openWork(context, locationId, input.workId, 'status');
  if (work.status === 'done' || work.status === 'canceled') throw refuseWork('work_deadline_extension_invalid');
  if (work.extensions.some(({ status }) => status === 'REQUESTED')) throw refuseWork('work_deadline_extension_pending');
  const { id, reason, note = null } = input;
  const undecided = { status: 'REQUESTED', newDeadlineAt: null, decidedAt: null } as const;
  const extension = { id, reason, note, requestedAt: context.nextInstant(), ...undecided };
  changeWork(context, work, { extensions: [...work.extensions, extension] });
  return extension;
}

/** The office's answer, which it gives in the back office: a new deadline, or none. */
export function decideExtension(
  { state, clock }: Pick<CloudContext, 'clock' | 'state'>,
  workId: string,
  newDeadlineAt: string | null,
): void {
  const work = state.works.get(workId)!;
  const decidedAt = new Date(clock.now()).toISOString();
  const status = newDeadlineAt === null ? 'REJECTED' : 'GRANTED';
  const decided = { status, newDeadlineAt, decidedAt } as const;
  const extensions = work.extensions.map((known) => (known.status === 'REQUESTED' ? { ...known, ...decided } : known));
  state.works.put({ ...work, extensions, updatedAt: decidedAt });
}
