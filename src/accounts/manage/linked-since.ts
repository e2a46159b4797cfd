import { MONTHS } from '../../domain/works/labels/day-labels';

/** "5 marzo", on the device's own calendar. */
export function linkedSince(addedAt: string): string {
  const day = new Date(addedAt);
  return `${day.getDate()} ${MONTHS[day.getMonth()]}`;
}
