import { workMenuOf, type WorkMenu } from '../../../accounts/access/work-menu';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';

/** The field work that whoever is at this till may see. It follows them, also without the network. */
export function useTillWork(): WorkMenu {
  const { locationId } = useTill();
  return useStored((db) => workMenuOf({ permissions: readPermissions(db, locationId), knownKeys: null }), [locationId]);
}
