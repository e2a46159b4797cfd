import type { StaffMember } from '../../../../api/operations/works/work-planning';

export const sameIds = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && other.every((id) => one.includes(id));

/** Somebody who has left stays in the list of what they were given to. */
export const assignableStaff = (staff: readonly StaffMember[], chosen: readonly string[]): StaffMember[] =>
  staff.filter(({ id, active }) => active || chosen.includes(id));

export const staffName = ({ firstName, lastName }: Pick<StaffMember, 'firstName' | 'lastName'>): string =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

/** "Bruno Neri, Anna Riva", or "Bruno Neri e altri 2"; null for nobody. */
export function assigneesLabel(staff: readonly StaffMember[], chosen: readonly string[]): string | null {
  const names = chosen.flatMap((id) => staff.filter((member) => member.id === id).map(staffName));
  if (names.length === 0) return null;
  return names.length < 3 ? names.join(', ') : `${names[0]} e altri ${names.length - 1}`;
}
