import type { SyncStatus } from '../../../sync/engine/sync-status';

/** How many commands wait for the network; null while there is nothing to tell. */
export function waitingOffline({ online, contacted, pending, lastError }: SyncStatus): number | null {
  // Until the cloud was tried once, nobody knows whether there is a network.
  if (online || !contacted) return null;
  return pending > 0 || lastError !== null ? pending : null;
}
