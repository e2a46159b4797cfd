import { PosFieldWorkDocument } from '../../../../api/operations/works/field-works';
import type { FieldWork } from '../../../../domain/works/field-work';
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
