import type { RemoteWork } from '../../../api/operations/works/works';
import { useTill } from '../../../ui/navigation/till';
import { useStaffMembers } from '../../data/online/use-works';
import { personName } from './section-kit/section-texts';

/** Who has worked on a work, by id. Somebody who isn't sent there any more is looked up among the whole staff. */
export function useStaffNames(
  { assignedStaff, segments }: Pick<RemoteWork, 'assignedStaff' | 'segments'>,
  mayReadStaff: boolean,
): ReadonlyMap<string, string> {
  const isKnown = (staffId: string) => assignedStaff.some(({ id }) => id === staffId);
  const hasOthers = segments.some(({ staffMemberId }) => !isKnown(staffMemberId));
  const { state } = useStaffMembers(useTill().locationId, mayReadStaff && hasOthers);
  const staff = state.status === 'ready' ? state.data : [];
  return new Map([...staff, ...assignedStaff].map((person) => [person.id, personName(person)]));
}
