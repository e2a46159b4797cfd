import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { PosMyWorkSegmentsDocument } from '../../../api/operations/works/my-work-segments';
import { messageOf } from '../../../domain/message-of';
import type { InstantRange } from '../../../domain/works/times/days-in-zone';
import { log } from '../../../platform/log';
import { workRuleOf } from '../send/work-rule-of';
import { segmentWorkLabel, type OwnSegment } from './own-segments';

/** What the cloud knows of the technician's hours, also on works that aren't on this device; null when it doesn't say. */
export async function fetchMyWorkSegments(
  execute: GraphqlExecutor['execute'],
  locationId: string,
  { from, to }: InstantRange,
): Promise<OwnSegment[] | null> {
  try {
    const { myWorkSegments } = await execute(PosMyWorkSegmentsDocument, { locationId, from, to });
    return myWorkSegments.map(({ id, workNumber, startAt, endAt }) => ({
      id,
      workLabel: segmentWorkLabel(workNumber),
      startAt,
      endAt,
    }));
  } catch (error) {
    if (workRuleOf(error) !== 'not_a_staff_member') {
      log.warn('work: ore dal server non lette, avviso solo sulla copia locale', { message: messageOf(error) });
    }
    return null;
  }
}
