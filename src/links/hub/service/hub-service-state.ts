import type { IotConnectionState } from '../../iot/connection-state';
import type { HubIdentity } from '../../iot/hub-identity';

/** "denied": the broker won't have it. "failed": the next connection tries again. */
export type SubscriptionState = 'idle' | 'subscribed' | 'denied' | 'failed';

export interface LastHubCommand {
  type: string;
  ok: boolean;
  /** Milliseconds. */
  at: number;
}

/** How this till stands with the cloud's print jobs and commands, for the screens. */
export interface HubServiceState extends Pick<IotConnectionState, 'connectionState' | 'role' | 'lastError'> {
  mounted: boolean;
  /** Who the location's hub was when this till last connected. */
  hub: HubIdentity | null;
  orderTickets: SubscriptionState;
  payments: SubscriptionState;
  terminalCommands: SubscriptionState;
  /** What the cloud tells the location's hub; idle on every other till. */
  commands: SubscriptionState;
  lastCommand: LastHubCommand | null;
  /** When the cloud last heard how the hub is, in milliseconds. */
  lastStatusAt: number | null;
  realtimeEnabled: boolean;
}

export const NOTHING_SUBSCRIBED = {
  orderTickets: 'idle',
  payments: 'idle',
  terminalCommands: 'idle',
  commands: 'idle',
} satisfies Partial<HubServiceState>;

export type FollowedTopic = keyof typeof NOTHING_SUBSCRIBED;

export const NOT_MOUNTED: HubServiceState = {
  ...NOTHING_SUBSCRIBED,
  mounted: false,
  connectionState: 'disconnected',
  role: null,
  hub: null,
  lastCommand: null,
  lastStatusAt: null,
  realtimeEnabled: false,
  lastError: null,
};
