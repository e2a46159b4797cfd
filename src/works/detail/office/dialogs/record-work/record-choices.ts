import type { StaffMember, WorkCatalogItem } from '../../../../../api/operations/works/work-planning';
import type { RemoteLine, RemoteWork, StaffName } from '../../../../../api/operations/works/works';
import { fullName } from '../../../../../domain/customers/full-name';
import { hourlyLines } from '../../../../../domain/works/billed-hours';
import { named } from '../named';

/** What hours are charged to: a line of the work, or a service that the work has no line for yet. */
export type RecordTarget = { workProductId: string } | { productId: string };

export interface ServiceChoice {
  key: string;
  name: string;
  target: RecordTarget;
  /** Null for a service that isn't on the work. */
  existingSeconds: number | null;
}

export function serviceChoices(
  lines: readonly RemoteLine[],
  catalog: readonly WorkCatalogItem[],
  search: string,
): readonly ServiceChoice[] {
  const counted = hourlyLines(lines);
  const isCounted = (line: RemoteLine) => counted.some(({ productId }) => productId === line.productId);
  // Whose quantity is fixed takes hours only where nothing counts them.
  const fixed = lines.filter((line) => line.hourly && !isCounted(line));
  const onWork = [...counted, ...fixed].map(({ id, name, imputedSeconds }) => ({
    key: `line:${id}`,
    name,
    target: { workProductId: id },
    existingSeconds: imputedSeconds,
  }));
  const others = catalog
    .filter((item) => item.hourly && !lines.some(({ productId }) => productId === item.productId))
    .map(({ productId, name }) => ({
      key: `service:${productId}`,
      name,
      target: { productId },
      existingSeconds: null,
    }));
  return named([...onWork, ...others], search);
}

export interface StaffChoice {
  id: string;
  name: string;
}

/** Whoever the work was given to comes first, even if they have left since. */
export function staffChoices(assigned: readonly StaffName[], staff: readonly StaffMember[]): StaffChoice[] {
  const others = staff.filter(({ id, active }) => active && !assigned.some((member) => member.id === id));
  return [...assigned, ...others].map((member) => ({ id: member.id, name: fullName(member) || 'Tecnico' }));
}

/** Nobody while there is a choice to make. */
export function defaultStaffId(assigned: RemoteWork['assignedStaff'], choices: readonly StaffChoice[]): string | null {
  const candidates = assigned.length > 0 ? assigned : choices;
  return candidates.length === 1 ? candidates[0]!.id : null;
}
