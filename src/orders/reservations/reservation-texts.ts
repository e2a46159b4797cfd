import type { TodaysReservations } from './use-todays-reservations';

/** "Prenotazioni 5". Whoever couldn't read them doesn't know that there are none. */
export function reservationsLabel({
  rows,
  status,
  online,
}: Pick<TodaysReservations, 'online' | 'rows' | 'status'>): string {
  if (rows.length > 0 || (online && status === 'ready')) return `Prenotazioni ${rows.length}`;
  return online && status === 'loading' ? 'Prenotazioni' : 'Prenotazioni non lette';
}
