import type { StaffMember } from '../../../../api/operations/works/work-planning';
import { fullName } from '../../../../domain/customers/full-name';

/** In the place of whoever is chosen, until there is anybody to choose from. */
export const STAFF_UNREAD = { loading: 'Sto leggendo i dipendenti…', error: 'Dipendenti non letti' };

export const sameIds = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && other.every((id) => one.includes(id));

/** Somebody who has left stays in the list of what they were given to. */
export const assignableStaff = (staff: readonly StaffMember[], chosen: readonly string[]): StaffMember[] =>
  staff.filter(({ id, active }) => active || chosen.includes(id));

/** "Bruno Neri, Anna Riva", or "Bruno Neri e altri 2"; null for nobody. */
export function assigneesLabel(staff: readonly StaffMember[], chosen: readonly string[]): string | null {
  const names = chosen.flatMap((id) => staff.filter((member) => member.id === id).map(fullName));
  if (names.length === 0) return null;
  return names.length < 3 ? names.join(', ') : `${names[0]} e altri ${names.length - 1}`;
}
