import type { SyncStatus } from '../../../sync/engine/sync-status';
import type { SyncSummary } from '../../../ui/shell/side-menu/menu-user-card';

/** A till that was never in touch and has nothing to send has nothing to worry about. */
const stateOf = ({ flagged, lastError, pending, online, contacted }: SyncStatus) => {
  if (flagged > 0 || lastError !== null) return 'stuck';
  if (pending > 0) return 'working';
  return online || !contacted ? 'ok' : 'offline';
};

const TONES = { ok: 'syncOk', offline: 'syncQueued', working: 'syncQueued', stuck: 'syncOffline' } as const;
const LABELS = { ok: 'Sincronizzato', offline: 'Offline', stuck: 'Serve una mano' };

export const syncSummary: SyncSummary = (status) => {
  const state = stateOf(status);
  return { label: state === 'working' ? `${status.pending} da inviare` : LABELS[state], tone: TONES[state] };
};
