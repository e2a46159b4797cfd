import { clockTime } from '../../domain/time/clock-time';
import type { SyncStatus } from '../../sync/engine/sync-status';
import { HANDHELD_UNREACHABLE_NOTICE, linkStateLabel, type LinkState } from '../../sync/link-state';

export type SyncState = 'ok' | 'offline' | 'working' | 'stuck';

/** What a handheld reaches, and what its mother till is called. */
export interface HandheldLink {
  state: LinkState;
  tillName: string;
}

/** What was ordered at the table gets nowhere, not even to the kitchen. */
export const isCutOff = ({ pending }: SyncStatus, link: HandheldLink | null): boolean =>
  link?.state === 'none' && pending > 0;

export function syncStateOf(status: SyncStatus, link: HandheldLink | null): SyncState {
  // With nothing left to send, whatever once went wrong is over.
  const isInTrouble = status.lastError !== null && status.pending > 0;
  if (isCutOff(status, link) || status.flagged > 0 || isInTrouble) return 'stuck';
  if (status.pending > 0) return 'working';
  // A till that was never in touch and has nothing to send has nothing to worry about.
  return status.online || !status.contacted ? 'ok' : 'offline';
}

const SUMMARY = {
  ok: { label: 'Sincronizzato', tone: 'syncOk' },
  offline: { label: 'Offline', tone: 'syncQueued' },
  working: { label: 'da inviare', tone: 'syncQueued' },
  stuck: { label: 'Serve una mano', tone: 'syncOffline' },
} as const;

/** How the till stands with the cloud, in as few words as the side menu has room for. */
export function syncSummary(status: SyncStatus) {
  const state = syncStateOf(status, null);
  const { label, tone } = SUMMARY[state];
  return { label: state === 'working' ? `${status.pending} ${label}` : label, tone };
}

export function syncHeadline(status: SyncStatus, link: HandheldLink | null): string {
  const { pending, flagged } = status;
  if (isCutOff(status, link)) return HANDHELD_UNREACHABLE_NOTICE;
  switch (syncStateOf(status, link)) {
    case 'stuck':
      if (flagged === 0) return 'ultimo invio non riuscito';
      return `${flagged} ${flagged === 1 ? 'gesto fermo' : 'gesti fermi'}: serve una mano`;
    case 'working':
      return `${pending} ${pending === 1 ? 'gesto' : 'gesti'} da mandare`;
    case 'offline':
      return 'Sei offline: il server non risponde';
    case 'ok':
      return 'Tutto sincronizzato';
  }
}

/** The same for whoever doesn't see the icon: on a handheld it begins with what the device reaches. */
export const fullHeadline = (status: SyncStatus, link: HandheldLink | null): string =>
  [link && linkStateLabel(link.state, link.tillName), syncHeadline(status, link)].filter(Boolean).join(', ');

/** What somebody who helps over the phone asks for. */
export function syncFacts(status: SyncStatus): string {
  const { pending, flagged, lastAttemptAt } = status;
  const lastAttempt = lastAttemptAt === null ? '' : clockTime(lastAttemptAt);
  return [
    lineFact(status),
    pending === 0 ? 'coda vuota' : `${pending} in coda`,
    `segnalati: ${flagged}`,
    lastAttempt && `ultimo tent. ${lastAttempt}`,
  ]
    .filter(Boolean)
    .join(' · ');
}

function lineFact({ online, pending, lastError, contacted }: SyncStatus): string {
  if (online) return 'in linea';
  return pending > 0 || lastError || contacted ? 'offline' : 'niente da inviare';
}
