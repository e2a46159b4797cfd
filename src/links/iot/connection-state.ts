import type { TerminalHolder } from '../../store/session/terminal-holder';

export interface IotConnectionState {
  connectionState: 'disconnected' | 'connecting' | 'connected' | 'error';
  /** As what the till last connected. */
  role: 'hub' | 'terminal' | null;
  /** The beginning of what the cloud last told the hub to do. */
  lastHubMessage: string | null;
  lastError: string | null;
  reconnectCount: number;
  /** The device that took this till. The link rests until somebody takes it back. */
  claimLost: TerminalHolder | null;
}

export const NEVER_CONNECTED: IotConnectionState = {
  connectionState: 'disconnected',
  role: null,
  lastHubMessage: null,
  lastError: null,
  reconnectCount: 0,
  claimLost: null,
};
