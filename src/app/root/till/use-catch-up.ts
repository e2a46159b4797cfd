import { useEffect } from 'react';
import { refreshActivePermissions } from '../../../accounts/access/active-permissions';
import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { resumePrintJobs } from '../../../links/hub/resume-print-jobs';
import { asLocationId } from '../../../store/permissions/ids';
import type { TillSession } from '../../../store/session/till-session';
import { keepUpWithCloud } from '../../../sync/line/catch-up';
import { useTill } from '../../../ui/navigation/till';

/** Nothing that changed while the line was down stays unknown here. */
export function useCatchUp({ locationId, handheld }: TillSession): void {
  const { db, engine } = useTill();
  useEffect(
    () =>
      keepUpWithCloud(db, engine, locationId, {
        executor: TILL_CATALOG_DEPS,
        resumePrintJobs,
        renewRights: () => refreshActivePermissions(db, asLocationId(locationId)),
        hearsNews: handheld !== true,
      }),
    [db, engine, locationId, handheld],
  );
}
