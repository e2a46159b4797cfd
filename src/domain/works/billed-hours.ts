import type { FieldLine, FieldSegment } from './field-work';

type Line = Pick<FieldLine, 'hourly' | 'id' | 'quantityMode'>;
type Hours = Pick<FieldSegment, 'workProductId'>;

/**
 * The services whose quantity is counted from the hours that are on them. One with a quantity of its own bills that, however
 * long it took.
 */
export const hourlyLines = <Known extends Line>(lines: readonly Known[]): Known[] =>
  lines.filter(({ hourly, quantityMode }) => hourly && quantityMode === 'from_segments');

/**
 * The service that hours are billed with: the chosen one, that which they are on, or the only one there is. Null while
 * somebody has to choose, and where nothing is billed by the hour.
 */
export function billedLineId(
  lines: readonly Line[],
  segment: Hours | null | undefined,
  chosenId: string | null = null,
): string | null {
  const known = lines.filter(({ hourly }) => hourly).map(({ id }) => id);
  const named = [chosenId, segment?.workProductId ?? null].find((id) => id !== null && known.includes(id));
  const counted = hourlyLines(lines);
  return named ?? (counted.length === 1 ? counted[0]!.id : null);
}

/** The hours that a service of the work should bill, and none does. They may have been told before it was there. */
export const unbilledHours = <Known extends Hours>(lines: readonly Line[], segments: readonly Known[]): Known[] =>
  hourlyLines(lines).length === 0
    ? []
    : segments.filter(({ workProductId }) => !lines.some(({ id }) => id === workProductId));
