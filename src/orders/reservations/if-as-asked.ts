import type { ReservationRow } from './reservation-row';

const CHANGED = 'Questa prenotazione è appena cambiata: guardala, e riprova se serve ancora.';

/**
 * Changes a reservation unless it is another one by now: while somebody was being asked, the guests may have come, or may have
 * booked another hour. Answers what the operator should know.
 */
export async function ifAsAsked(
  rows: readonly ReservationRow[],
  asked: ReservationRow,
  change: () => Promise<unknown>,
): Promise<string | null> {
  const now = rows.find(({ id }) => id === asked.id);
  if (JSON.stringify(now) !== JSON.stringify(asked)) return CHANGED;
  await change();
  return null;
}
