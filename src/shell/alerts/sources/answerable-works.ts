import { canUseWork } from '../../../accounts/access/work-menu';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import type { WorkAlertLine } from '../alert-areas';

/**
 * The late works on this device may be those of a colleague who used it before: whoever may not see them isn't sent
 * there. What is stuck in the queue needs somebody, whoever it is.
 */
export function answerableLines<Line extends Pick<WorkAlertLine, 'target'>>(
  db: LocalDb,
  locationId: string,
  lines: readonly Line[],
): readonly Line[] {
  if (canUseWork({ permissions: readPermissions(db, locationId), knownKeys: null })) return lines;
  return lines.filter(({ target }) => target === 'queue');
}
