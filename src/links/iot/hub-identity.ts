import { isRecord } from '../../domain/json';
import { filledText } from '../../domain/json-shape';
import { terminalIdFromClientId } from '../hub-presence';

/** What the location's presence topic held when this till looked. */
export type PresenceReading =
  | { kind: 'presence'; message: unknown }
  | { kind: 'absent' }
  | { kind: 'denied' }
  | { kind: 'failed' };

/** The till that spoke last as the location's hub, when that was another device. */
export interface HubBefore {
  terminalId: string;
  /** By its own clock, in milliseconds. */
  spokeAt: number;
}

/** Who the location's hub is, as this till learned it when it last connected. */
export type HubIdentity =
  | { known: 'self' }
  | { known: 'unknown'; reason: 'subscribe_denied' | 'subscribe_failed' | 'no_presence' }
  | { known: 'other'; terminalId: string | null; connected: boolean; at: number | null };

export function hubIdentityOf(reading: PresenceReading, own: { userId: string; deviceToken: string }): HubIdentity {
  if (reading.kind === 'denied') return { known: 'unknown', reason: 'subscribe_denied' };
  if (reading.kind === 'failed') return { known: 'unknown', reason: 'subscribe_failed' };
  if (reading.kind === 'absent') return { known: 'unknown', reason: 'no_presence' };
  const presence = isRecord(reading.message) ? reading.message : {};
  // A hub that says good-bye doesn't name its device.
  const isOwn =
    presence.deviceToken === undefined ? presence.userId === own.userId : presence.deviceToken === own.deviceToken;
  if (isOwn) return { known: 'unknown', reason: 'no_presence' };
  return {
    known: 'other',
    terminalId: terminalIdFromClientId(presence.clientId),
    connected: presence.connected === true,
    at: typeof presence.timestamp === 'number' ? presence.timestamp : null,
  };
}

/** Null when it was this device, and when nobody can tell. */
export function hubBeforeOf(reading: PresenceReading, own: { userId: string; deviceToken: string }): HubBefore | null {
  const hub = hubIdentityOf(reading, own);
  if (hub.known !== 'other' || reading.kind !== 'presence' || !isRecord(reading.message)) return null;
  const terminalId = hub.terminalId ?? filledText(reading.message.terminalId);
  return terminalId === null || hub.at === null ? null : { terminalId, spokeAt: hub.at };
}
