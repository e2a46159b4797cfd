import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { clockTime } from '../../domain/time/clock-time';
import type { SyncStatus } from '../../sync/engine/sync-status';
import { HANDHELD_UNREACHABLE_NOTICE, linkStateLabel, type LinkState } from '../../sync/link-state';

export type SyncState = 'ok' | 'offline' | 'working' | 'stuck';

/** What a handheld reaches, and what its mother till is called. */
export interface HandheldLink {
  state: LinkState;
  tillName: string;
}

type Link = Pick<HandheldLink, 'state'>;

/** What was ordered at the table gets nowhere, not even to the kitchen. */
const isCutOff = ({ pending }: SyncStatus, link: Link | null): boolean => link?.state === 'none' && pending > 0;

/** A handheld at its mother till's side needs no cloud: she passes everything on. */
export const isOutOfReach = ({ online }: SyncStatus, link: Link | null): boolean =>
  link?.state !== 'mother' && (!online || link?.state === 'none');

export const syncStateOf = (status: SyncStatus, link: Link | null): SyncState =>
  isCutOff(status, link) ? 'stuck' : queueStateOf(status, link);

function queueStateOf(status: SyncStatus, link: Link | null): SyncState {
  // With nothing left to send, whatever once went wrong is over.
  const isInTrouble = status.lastError !== null && status.pending > 0;
  if (status.flagged > 0 || isInTrouble) return 'stuck';
  if (status.pending > 0) return 'working';
  // A till that was never in touch and has nothing to send has nothing to worry about.
  const isNews = status.contacted || link?.state === 'none';
  return isOutOfReach(status, link) && isNews ? 'offline' : 'ok';
}

const SUMMARY = {
  ok: { label: 'Sincronizzato', tone: 'syncOk' },
  offline: { label: 'Offline', tone: 'syncQueued' },
  working: { label: 'da inviare', tone: 'syncQueued' },
  stuck: { label: 'Serve una mano', tone: 'syncOffline' },
} as const;

/** How the till stands with the cloud, in as few words as the side menu has room for. */
export function syncSummary(status: SyncStatus, link: Link | null) {
  const state = queueStateOf(status, link);
  const { label, tone } = SUMMARY[state];
  return { label: state === 'working' ? `${status.pending} ${label}` : label, tone };
}

export function syncHeadline(status: SyncStatus, link: HandheldLink | null): string {
  const { pending, flagged } = status;
  if (isCutOff(status, link)) return HANDHELD_UNREACHABLE_NOTICE;
  switch (syncStateOf(status, link)) {
    case 'stuck':
      if (flagged === 0) return 'ultimo invio non riuscito';
      return `${counted(flagged, 'gesto fermo', 'gesti fermi')}: serve una mano`;
    case 'working':
      return `${counted(pending, 'gesto', 'gesti')} da mandare`;
    case 'offline':
      return 'Sei offline: il server non risponde';
    case 'ok':
      return 'Tutto sincronizzato';
  }
}

/** The same for whoever doesn't see the icon: on a handheld it begins with what the device reaches. */
export const fullHeadline = (status: SyncStatus, link: HandheldLink | null): string =>
  joined(', ', link && linkStateLabel(link.state, link.tillName), syncHeadline(status, link));

/** What somebody who helps over the phone asks for. */
export function syncFacts(status: SyncStatus, link: Link | null): string {
  const { pending, flagged, lastAttemptAt } = status;
  const lastAttempt = lastAttemptAt === null ? '' : clockTime(lastAttemptAt);
  return joined(
    ' · ',
    (status.online || link?.state !== 'mother') && lineFact(status),
    pending === 0 ? 'coda vuota' : `${pending} in coda`,
    `segnalati: ${flagged}`,
    lastAttempt && `ultimo tent. ${lastAttempt}`,
  );
}

function lineFact({ online, pending, lastError, contacted }: SyncStatus): string {
  if (online) return 'in linea';
  return pending > 0 || lastError || contacted ? 'offline' : 'niente da inviare';
}
