import { PosMyWorkBlockDocument } from '../../../api/operations/works/field-works';
import { log } from '../../../platform/log';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { resumeParkedLanes, resumeParkedWork } from '../../../sync/outbox/queue/command-moves';
import { saveWorkBlock } from '../store/work-block';
import type { Asking, FieldPull } from './field-pull';

/** Reads whether the technician may change only what is overdue, and lets go of what they did and may send now. */
export async function pullBlock({ db, locationId, now, onResumed }: FieldPull, { execute }: Asking): Promise<void> {
  const askedAt = now().toISOString();
  const { blocked, overdueWorkIds } = (await execute(PosMyWorkBlockDocument, { locationId })).myWorkBlock;
  saveWorkBlock(db, locationId, { blocked, overdueIds: overdueWorkIds }, askedAt);
  // Whoever is blocked may still change the overdue works, and has to: nothing else lifts the block.
  const resumed = blocked ? resumeParkedLanes(db, overdueWorkIds.map(workLaneOf)) : resumeParkedWork(db);
  if (resumed === 0) return;
  if (!blocked) log.info('sync: blocco a 72 ore tolto, gesti degli interventi rimessi in coda');
  onResumed();
}
