import { isRecord } from '../domain/json';
import { filledText } from '../domain/json-shape';

/** How often the hub says that it is there. */
export const HUB_PRESENCE_HEARTBEAT_MS = 30_000;
/** A hub that misses four of them is silent. */
export const HUB_SILENCE_MS = 120_000;

/** What the location's hub last said of itself. */
export interface HubPresence {
  connected?: unknown;
  clientId?: unknown;
  timestamp?: unknown;
  userId?: unknown;
  deviceToken?: unknown;
  /** Absent while it prints. */
  standstill?: unknown;
}

/** Why nothing prints at the hub, as every till of the location shows it. */
export interface HubStandstill {
  label: string;
  text: string;
}

/** The same, from a till that hears of it to its handhelds. */
export interface TillStandstill extends HubStandstill {
  /** The till where nothing prints. */
  terminalId: string;
}

/** Null when the hub prints, has gone, or hasn't been heard for long. */
export function standstillOf({ presence, receivedAt }: HubPresenceSample, now: number): HubStandstill | null {
  const { connected, standstill } = presence;
  if (connected !== true || now - receivedAt > HUB_SILENCE_MS || !isRecord(standstill)) return null;
  const [label, text] = [filledText(standstill.label), filledText(standstill.text)];
  return label === null || text === null ? null : { label, text };
}

export interface HubPresenceSample {
  presence: HubPresence;
  /** When this device heard it, by its own clock. */
  receivedAt: number;
}

export interface HubLiveness {
  lastPresenceAt: number | null;
  presenceConnected: boolean | null;
  /** It left on purpose. */
  voluntaryOffline: boolean;
  /** Null when nobody tried. */
  lanReachable: boolean | null;
  now: number;
}

export function hubIsSilent(hub: HubLiveness): boolean {
  if (hub.voluntaryOffline || hub.lanReachable === true) return false;
  if (hub.presenceConnected === false) return true;
  return hub.lastPresenceAt !== null && hub.now - hub.lastPresenceAt > HUB_SILENCE_MS;
}

/** A handheld doesn't hear the hub: it takes the word of its mother till for the hub's own. */
export const presenceHeardOf = (
  { terminalId, label, text }: TillStandstill,
  receivedAt: number,
): HubPresenceSample => ({
  presence: { connected: true, clientId: `t-${terminalId}`, standstill: { label, text } },
  receivedAt,
});

/** The till that speaks under the client id. */
export const terminalIdFromClientId = (clientId: unknown): string | null =>
  typeof clientId === 'string' && clientId.length > 2 && clientId.startsWith('t-') ? clientId.slice(2) : null;
