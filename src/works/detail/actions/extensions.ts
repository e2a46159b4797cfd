import { isOpenWork, type ExtensionReason, type FieldWork } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { notDoneKindsInLane, pendingKinds } from '../../../sync/outbox/queue/outbox-queries';

export const EXTENSION_REASONS: readonly { key: ExtensionReason; label: string }[] = [
  { key: 'ILLNESS', label: 'Malattia' },
  { key: 'VACATION', label: 'Ferie' },
  { key: 'INJURY', label: 'Infortunio' },
  { key: 'VEHICLE_BREAKDOWN', label: 'Mezzo guasto' },
  { key: 'BAD_WEATHER', label: 'Maltempo' },
  { key: 'WAITING_CUSTOMER', label: 'In attesa del cliente' },
  { key: 'WAITING_MATERIAL', label: 'In attesa di materiale' },
  { key: 'OTHER', label: 'Altro' },
];

type Extensions = Pick<FieldWork, 'deadlineExtensions'>;

export const hasPendingExtension = ({ deadlineExtensions }: Extensions): boolean =>
  deadlineExtensions.some(({ status }) => status === 'REQUESTED');

/** More time is asked for once the planned time is over, and once at a time. */
export function canRequestExtension(
  work: Extensions & Pick<FieldWork, 'status' | 'plannedStartAt' | 'plannedEndAt'>,
  now: Date,
): boolean {
  const deadline = work.plannedEndAt ?? work.plannedStartAt;
  return isOpenWork(work) && deadline !== null && Date.parse(deadline) < now.getTime() && !hasPendingExtension(work);
}

const REQUEST = 'requestWorkDeadlineExtension';

/** How far the request for more time has come. */
export function extensionPendingText(db: LocalDb, workId: string): string {
  const lane = workLaneOf(workId);
  if (!notDoneKindsInLane(db, lane).includes(REQUEST)) {
    return 'Richiesta inviata: l’ufficio ti risponde con una notifica.';
  }
  return pendingKinds(db, lane).includes(REQUEST)
    ? 'La richiesta di proroga parte appena c’è rete: poi l’ufficio ti risponde con una notifica.'
    : 'La richiesta di proroga è ferma in coda: guardala e ritenta.';
}
