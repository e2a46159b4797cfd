import { requireTimeZone } from '../../../domain/time/time-zone';
import type { TerminalHolder } from '../../../store/session/terminal-holder';
import { DEFAULT_LOCATION_TIME_ZONE } from '../../../store/settings/session-identity';
import { lastUseText, latestInstant } from './last-use';

/** How the till asks before it takes the place of another device. */
export interface TerminalInUsePrompt {
  kind: 'till' | 'hub_ask' | 'hub_confirm';
  title: string;
  /** Stands before the device. */
  holderLead: string;
  device: string;
  lastUsed: string | null;
  text: string;
  confirmLabel: string;
  note: string;
}

/** For the device that had the till. */
export const TILL_TAKEN_TITLE = 'Cassa presa da un altro dispositivo';

type Wording = Omit<TerminalInUsePrompt, 'kind' | 'device' | 'lastUsed'>;

const WORDINGS: Record<TerminalInUsePrompt['kind'], (terminalName: string) => Wording> = {
  till: (terminalName) => ({
    title: `${terminalName} è in uso`,
    holderLead: 'Su ',
    text: 'Se la prendi, quel tablet non potrà più usarla. Gli scontrini che stava stampando restano da verificare.',
    confirmLabel: 'Prendila',
    note: 'Non usata da più di 24 ore? Si prende da sola, senza questa domanda.',
  }),
  hub_ask: () => ({
    title: 'Questa cassa è l’hub del locale',
    holderLead: 'Ora fa da hub su ',
    text: 'Prenderla sposta l’hub su questo tablet: da qui passeranno tutti gli scontrini della sede. Serve un responsabile.',
    confirmLabel: 'Chiedi a un responsabile',
    note: 'Si apre il PIN del responsabile. Vale anche se l’hub è spento da giorni.',
  }),
  hub_confirm: () => ({
    title: 'Spostare l’hub su questo tablet?',
    holderLead: 'Ora fa da hub su ',
    text: 'Da qui passeranno tutti gli scontrini della sede. Quel tablet smette di fare da hub; gli scontrini che stava stampando restano da verificare.',
    confirmLabel: 'Sposta l’hub qui',
    note: 'Nessun PIN: hai già il permesso di spostare l’hub. La conferma resta, perché sposta tutto il locale.',
  }),
};

export function terminalInUseKind(holderIsFiscalHub: boolean, canTransferHub: boolean): TerminalInUsePrompt['kind'] {
  if (!holderIsFiscalHub) return 'till';
  return canTransferHub ? 'hub_confirm' : 'hub_ask';
}

export function terminalInUsePrompt(of: {
  terminalName: string;
  holder: TerminalHolder;
  timeZone: string;
  now: number;
  /** Whoever asks, or whoever signed for it, may move the hub. */
  canTransferHub: boolean;
}): TerminalInUsePrompt {
  const { terminalName, holder, now } = of;
  const kind = terminalInUseKind(holder.fiscalHub, of.canTransferHub);
  const lastUse = latestInstant(holder.lastUsedAt, holder.claimedAt);
  return {
    kind,
    device: holder.deviceLabel ?? 'un altro dispositivo',
    lastUsed: lastUse === null ? null : `Ultimo utilizzo: ${lastUseText(lastUse, now, zoneOr(of.timeZone))}`,
    ...WORDINGS[kind](terminalName),
  };
}

/** A location whose zone this device doesn't know must still be able to take its till back. */
function zoneOr(timeZone: string): string {
  try {
    requireTimeZone(timeZone);
    return timeZone;
  } catch {
    return DEFAULT_LOCATION_TIME_ZONE;
  }
}
