import type { ComponentType } from 'react';
import type { CardScreenProps } from '../card/card-screen-props';
import type { TerminalHolder } from '../store/session/terminal-holder';
import type { HubPresenceSample } from './hub-presence';

/** The link to the location's other devices, as far as the till session follows it. */
export interface IotLink {
  connectionState: 'disconnected' | 'connecting' | 'connected' | 'error';
  role: 'hub' | 'terminal' | null;
  /** The device that took this till while it was at work. */
  claimLost: TerminalHolder | null;
}

export const NO_IOT_LINK: IotLink = { connectionState: 'disconnected', role: null, claimLost: null };

/** The services around the till that the session calls on. The app root hands them over. */
export interface TillDevices {
  runHubCommandLocally(command: { type: 'fetch_receipts' }): Promise<{ ok: boolean; error?: string }>;
  iotConnectionManager: { resumeAfterClaim(): void; reconnectNow(reason: string): void };
  getHubPresenceSample(): HubPresenceSample | null;
  subscribeHubPresence(listener: () => void): () => void;
  /** Looks a till up on the local network; null when it isn't found within the limit. */
  resolveMother(terminalId: string, limitMs: number): Promise<{ address: string; port: number } | null>;
  /** The diagnostics of a card terminal; without them no button leads there. */
  CardScreen?: ComponentType<CardScreenProps>;
}

export const NO_HUB_TEXT = 'hub non montato su questo dispositivo';

/** A device on which none of them runs. */
export const NO_DEVICES: TillDevices = {
  runHubCommandLocally: async () => ({ ok: false, error: NO_HUB_TEXT }),
  iotConnectionManager: { resumeAfterClaim() {}, reconnectNow() {} },
  getHubPresenceSample: () => null,
  subscribeHubPresence: () => () => {},
  resolveMother: async () => null,
};
