import { PosFieldWorkDocument, PosMyStaffMemberIdDocument } from '../../../../api/operations/works/field-works';
import type { FieldWork } from '../../../../domain/works/field-work';
import { staffMemberIdOf } from '../../hours/staff-member-id';
import { readFieldWork } from '../../store/field-works';
import { workIdOfLane } from '../../../../sync/outbox/lanes';
import type { WorkSending } from '../refused';
import { withoutCommandId } from '../without-command-id';

/** The work of a command: as the cloud has it now, and as this device knew it when the gesture was made. */
export async function readWorkOf({ sender, db, command, variables, options }: WorkSending) {
  const id = workIdOfLane(command.orderId)!;
  const asked = { locationId: variables.locationId as string, id };
  const { work } = await sender.execute(PosFieldWorkDocument, asked, withoutCommandId(options));
  return { now: work, known: readFieldWork(db, id) } as { now: FieldWork | null; known: FieldWork | null };
}

/** Whoever did it, among the location's staff: a colleague may have worked just as long. */
export async function staffMemberOf({ sender, db, command, variables, options }: WorkSending): Promise<string | null> {
  const locationId = variables.locationId as string;
  return (
    staffMemberIdOf(db, locationId, command.signerUserId) ??
    (await sender.execute(PosMyStaffMemberIdDocument, { locationId }, withoutCommandId(options))).myStaffMemberId
  );
}
