import { noteCloudReturn } from '../../api/cloud-line';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { TerminalClaimedElsewhereError } from '../../store/session/terminal-holder';
import { Observed } from '../../platform/observed';
import { HUB_PRESENCE_HEARTBEAT_MS } from '../hub-presence';
import { NEVER_CONNECTED, type IotConnectionState } from './connection-state';
import type { HubElection, HubRoleReading, IotIdentity } from './hub-election';
import type { IotHubService } from './iot-hub-service';
import { createTimers } from './timers';
import { hubTopics } from './topics';

const RECONNECT_DELAY_INITIAL_MS = 3000;
const RECONNECT_DELAY_MAX_MS = 30_000;
/** After a refused subscription the broker gets some time. */
const RESUBSCRIBE_RETRY_MS = 10_000;
const CONNECT_ATTEMPT_TIMEOUT_MS = 45_000;
const HEALTH_CHECK_INTERVAL_MS = 30_000;
/** A token doesn't last longer. */
const SESSION_MAX_MS = 23 * 60 * 60 * 1000;
const PENDING_STOP_WAIT_MS = 5000;

/** Tills that lost the broker together don't come back in the same instant. */
export const nextReconnectDelayMs = (current: number): number =>
  Math.min(current * 2, RECONNECT_DELAY_MAX_MS) + Math.floor(Math.random() * 500);

export type IotConnectionManager = ReturnType<typeof createConnectionManager>;

/** Keeps a till connected for as long as it is to be: one attempt at a time, and the latest wins. */
export function createConnectionManager({ service, election }: { service: IotHubService; election: HubElection }) {
  const state = new Observed(NEVER_CONNECTED);
  const timers = createTimers<'reconnect' | 'sessionCap' | 'watchdog' | 'heartbeat' | 'health'>();
  const { patch } = state;

  /** Null while stopped. */
  let identity: IotIdentity | null = null;
  /** An attempt whose number has passed has lost its right to the line. */
  let generation = 0;
  /** The latest start or stop wins. */
  let lifecycle = 0;
  let pendingStop: Promise<void> | null = null;
  let reconnectDelayMs = RECONNECT_DELAY_INITIAL_MS;
  /** What the broker says meanwhile it never says again. A new session after a good one has missed nothing. */
  let isCutOff = false;

  const mayConnect = () => identity !== null && state.get().claimLost === null;
  const stopTimers = () => timers.stop('reconnect', 'sessionCap', 'watchdog', 'heartbeat');

  function cutOff(changes: Partial<IotConnectionState>): void {
    isCutOff = true;
    patch(changes);
  }

  function scheduleReconnect(trigger: string): void {
    if (!mayConnect()) return;
    stopTimers();
    timers.after('reconnect', reconnectDelayMs, () => void attempt(trigger));
    reconnectDelayMs = nextReconnectDelayMs(reconnectDelayMs);
  }

  function attemptAfresh(trigger: string): Promise<void> {
    reconnectDelayMs = RECONNECT_DELAY_INITIAL_MS;
    return attempt(trigger);
  }

  function reconnectNow(reason: string): void {
    if (mayConnect()) void attemptAfresh(reason);
  }

  async function attempt(trigger: string): Promise<void> {
    if (!mayConnect()) return;
    const own = ++generation;
    stopTimers();
    timers.after('watchdog', CONNECT_ATTEMPT_TIMEOUT_MS, giveUp);
    patch({ connectionState: 'connecting', lastError: null });
    service.disconnect();
    try {
      const { role } = await connectAs(identity!, () => {
        if (own !== generation) throw new Error('superseded');
      });
      settleIn(role, trigger);
    } catch (error) {
      if (own === generation) fail(trigger, error);
    }
  }

  async function connectAs(till: IotIdentity, proceed: () => void): Promise<HubRoleReading> {
    const onHubMoved = () => reconnectNow('hub-moved');
    const reading = await election.run(till, { proceed, onHubMoved, onClose: lose, onError: noteError });
    proceed();
    if (reading.role === 'hub') await service.subscribe(hubTopics(till.locationId).commands, noteHubMessage);
    proceed();
    return reading;
  }

  function settleIn(role: HubRoleReading['role'], trigger: string): void {
    if (isCutOff) noteCloudReturn();
    isCutOff = false;
    stopTimers();
    reconnectDelayMs = RECONNECT_DELAY_INITIAL_MS;
    timers.after('sessionCap', SESSION_MAX_MS, () => void attempt('session-cap'));
    if (role === 'hub') timers.every('heartbeat', HUB_PRESENCE_HEARTBEAT_MS, () => void election.republish());
    const reconnectCount = state.get().reconnectCount + (trigger === 'initial' ? 0 : 1);
    patch({ connectionState: 'connected', role, lastError: null, reconnectCount });
  }

  function fail(trigger: string, error: unknown): void {
    service.disconnect();
    if (error instanceof TerminalClaimedElsewhereError) {
      stopTimers();
      const lastError = `[${trigger}] cassa presa da un altro dispositivo`;
      cutOff({ connectionState: 'disconnected', role: null, lastError, claimLost: error.holder });
      return;
    }
    cutOff({ connectionState: 'error', lastError: `[${trigger}] ${messageOf(error)}` });
    scheduleReconnect(trigger);
  }

  function giveUp(): void {
    generation += 1;
    service.disconnect();
    cutOff({ connectionState: 'error', lastError: `connect attempt timed out after ${CONNECT_ATTEMPT_TIMEOUT_MS}ms` });
    scheduleReconnect('attempt-timeout');
  }

  function lose(): void {
    // An attempt that was still looking for the hub would otherwise end as connected.
    generation += 1;
    cutOff({ connectionState: 'disconnected', reconnectCount: state.get().reconnectCount + 1 });
    scheduleReconnect('connection-lost');
  }

  const noteError = ({ message }: Error) => patch({ lastError: message });

  function noteHubMessage(message: unknown): void {
    const text = typeof message === 'string' ? message : JSON.stringify(message);
    patch({ lastHubMessage: text.slice(0, 120) });
  }

  async function checkHealth(trigger: 'interval' | 'foreground'): Promise<void> {
    const { connectionState, reconnectCount } = state.get();
    if (!mayConnect() || connectionState === 'connecting') return;
    if (connectionState === 'connected') {
      if (service.isAlive()) return;
      const lastError = `[health-${trigger}] native client not connected`;
      cutOff({ connectionState: 'disconnected', lastError, reconnectCount: reconnectCount + 1 });
    } else if (trigger === 'interval' && timers.isRunning('reconnect')) return;
    await attemptAfresh(`health-${trigger}`);
  }

  async function leave(): Promise<void> {
    const own = ++lifecycle;
    const left = identity;
    identity = null;
    generation += 1;
    stopTimers();
    timers.stop('health');
    election.presence.set(null);
    if (left && state.get().role === 'hub') {
      await election.release(left).catch((error) => log.warn('iot: presenza hub non ritirata', error));
    }
    if (own !== lifecycle) return;
    service.disconnect();
    // The next session begins without the loss of this one.
    patch({ connectionState: 'disconnected', role: null, claimLost: null });
  }

  return {
    state,

    /** Done when the first attempt has ended; one that hangs never does. */
    async start(till: IotIdentity): Promise<void> {
      const own = ++lifecycle;
      if (pendingStop) await Promise.race([pendingStop, pause(PENDING_STOP_WAIT_MS)]);
      if (own !== lifecycle) return;
      identity = till;
      if (state.get().claimLost) patch({ claimLost: null });
      timers.every('health', HEALTH_CHECK_INTERVAL_MS, () => void checkHealth('interval'));
      await attemptAfresh('initial');
    },

    /** For good; a hub says good-bye. */
    stop(): Promise<void> {
      const stopping = leave().finally(() => {
        if (pendingStop === stopping) pendingStop = null;
      });
      pendingStop = stopping;
      return stopping;
    },

    checkHealth,

    /** Nobody has opened the location's hub yet, as far as this till can hear: what is left to it waits. */
    isHubUnopened(): boolean {
      const hub = election.lastReading()?.hub;
      const isUnheard = hub?.known === 'unknown' && hub.reason === 'no_presence' && election.presence.get() === null;
      return isUnheard && state.get().connectionState === 'connected';
    },

    /** For whoever couldn't subscribe: a new connection in a while. */
    requestReconnect(reason: string): void {
      if (!mayConnect() || timers.isRunning('reconnect') || state.get().connectionState !== 'connected') return;
      reconnectDelayMs = Math.max(reconnectDelayMs, RESUBSCRIBE_RETRY_MS);
      patch({ connectionState: 'disconnected', lastError: `[${reason}]` });
      scheduleReconnect(reason);
    },

    reconnectNow,

    /** The till is this device's again. */
    resumeAfterClaim(): void {
      if (!identity || !state.get().claimLost) return;
      patch({ claimLost: null });
      void attemptAfresh('claim-retaken');
    },
  };
}
