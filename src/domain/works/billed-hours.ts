import type { FieldLine, FieldSegment } from './field-work';

type Line = Pick<FieldLine, 'hourly' | 'id'>;

/** The services that are billed by the hour. */
export const hourlyLines = <Known extends Line>(lines: readonly Known[]): Known[] =>
  lines.filter(({ hourly }) => hourly);

/**
 * The service that hours are billed with: the chosen one, that which they are on, or the only one there is. Null while
 * somebody has to choose, and where nothing is billed by the hour.
 */
export function billedLineId(
  lines: readonly Line[],
  segment: Pick<FieldSegment, 'workProductId'> | null | undefined,
  chosenId: string | null = null,
): string | null {
  const hourly = hourlyLines(lines).map(({ id }) => id);
  const named = [chosenId, segment?.workProductId ?? null].find((id) => id !== null && hourly.includes(id));
  return named ?? (hourly.length === 1 ? hourly[0]! : null);
}
