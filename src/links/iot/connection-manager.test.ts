import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { onCloudReturn } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import type { MqttEvents, MqttLine } from '../../platform/mqtt/mqtt';
import { createConnectionManager } from './connection-manager';
import { createHubElection } from './hub-election';
import { createIotHubService } from './iot-hub-service';

const TILL = { locationId: 'porto', terminalId: 'c2', userId: 'luca' };
const PRESENCE = 'locations/porto/hub/presence';
/** Whoever waits for the cloud hears of a return by then, also when it isn't the first. */
const RETURN_MS = 60_000;

let roles: string[];
/** Every line that the till has opened; the last is the one it uses. */
let lines: MqttEvents[];
let line: MqttLine;
let asked: () => void;
const publish = vi.fn<MqttLine['publish']>();
const subscribe = vi.fn<MqttLine['subscribe']>();

const executor = {
  async execute() {
    asked();
    const token = btoa(JSON.stringify({ roles }));
    return { iotAccess: { endpoint: 'broker', authorizerName: 'a', clientId: 't-c2', token, expiresAt: '' } };
  },
} as unknown as GraphqlExecutor;

const create = () => {
  const service = createIotHubService((_target, on) => {
    lines.push(on);
    return line;
  });
  const election = createHubElection({ service, executor, deviceToken: async () => 'here' });
  return { service, election, manager: createConnectionManager({ service, election }) };
};

let till: ReturnType<typeof create>;
beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  roles = ['terminal'];
  lines = [];
  asked = () => {};
  publish.mockReset().mockResolvedValue();
  subscribe.mockReset().mockResolvedValue();
  line = { isConnected: () => true, subscribe, publish, unsubscribe: () => {}, end: () => {} };
  till = create();
});
afterEach(async () => {
  // A return of the cloud that nobody was told of would take the next one's place.
  await pass(RETURN_MS);
  vi.useRealTimers();
});

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const state = () => till.manager.state.get();
const last = () => lines.at(-1)!;
const hubSays = (timestamp: number) =>
  last().received(PRESENCE, JSON.stringify({ connected: true, clientId: 't-c1', timestamp, deviceToken: 'there' }));

async function connect(): Promise<void> {
  await pass(0);
  last().connected();
  await pass(0);
  hubSays(Date.now());
  await pass(0);
}

it.each(['a+b', 'a#'])('never sends the broker what would make it break the line: a topic with %s', async (id) => {
  void till.manager.start(TILL);
  await connect();
  await expect(till.service.publish(`locations/porto/payments/ack/${id}`, {})).rejects.toThrow(id);
  expect(publish).not.toHaveBeenCalled();
});

it('tries again after ever longer pauses, and at once when somebody picks up the till', async () => {
  const ask = vi.fn(() => {
    throw new Error('no network');
  });
  asked = ask;
  void till.manager.start(TILL);
  await pass(2999);
  expect(state()).toMatchObject({ connectionState: 'error', lastError: '[initial] no network' });
  expect(ask).toHaveBeenCalledTimes(1);
  await pass(1);
  expect(ask).toHaveBeenCalledTimes(2);
  await pass(5999);
  expect(ask).toHaveBeenCalledTimes(2);
  await pass(500);
  expect(ask).toHaveBeenCalledTimes(3);
  await till.manager.checkHealth('interval');
  expect(ask).toHaveBeenCalledTimes(3);
  asked = () => {};
  void till.manager.checkHealth('foreground');
  await connect();
  expect(state()).toMatchObject({ connectionState: 'connected', role: 'terminal', lastError: null });
});

it('is not connected when the line broke while it still looked for the hub', async () => {
  const seen: string[] = [];
  till.manager.state.subscribe(() => void seen.push(state().connectionState));
  void till.manager.start(TILL);
  await pass(0);
  last().connected();
  await pass(1000);
  last().closed();
  await pass(2999);
  expect(seen).toEqual(['connecting', 'disconnected']);
  await pass(1);
  await connect();
  expect(state()).toMatchObject({ connectionState: 'connected', reconnectCount: 2 });
});

it('gives up an attempt that hangs, and hears nothing more of it', async () => {
  void till.manager.start(TILL);
  await pass(45_000);
  expect(state()).toMatchObject({ connectionState: 'error', lastError: 'connect attempt timed out after 45000ms' });
  last().connected();
  await pass(2500);
  expect(state().connectionState).toBe('error');
});

it('does not take a hub for silent that it cannot hear', async () => {
  void till.manager.start(TILL);
  await connect();
  expect(till.election.presence.get()).toMatchObject({ presence: { clientId: 't-c1' } });
  last().closed();
  subscribe.mockRejectedValue(new Error('late'));
  await pass(3000);
  last().connected();
  await pass(0);
  expect(state().connectionState).toBe('connected');
  expect(till.election.presence.get()).toBeNull();
});

it('knows that the hub was never opened once it has listened for it, and not when it cannot hear', async () => {
  const { isHubUnopened } = till.manager;
  const listenFor = async (ms: number) => {
    last().connected();
    await pass(ms);
    return isHubUnopened();
  };
  void till.manager.start(TILL);
  await pass(0);
  expect([await listenFor(1999), await listenFor(1)]).toEqual([false, true]);
  last().closed();
  expect(isHubUnopened()).toBe(false);
  await pass(3000);
  expect(await listenFor(2000)).toBe(true);
  hubSays(Date.now());
  expect(isHubUnopened()).toBe(false);

  last().closed();
  subscribe.mockRejectedValue(new Error('late'));
  await pass(3000);
  expect([await listenFor(2000), state().connectionState]).toEqual([false, 'connected']);
});

it('has what the broker could not tell asked for, and nothing for a new session', async () => {
  const returned = vi.fn();
  const stop = onCloudReturn(returned);
  void till.manager.start(TILL);
  await connect();
  await pass(23 * 60 * 60 * 1000);
  await connect();
  till.manager.reconnectNow('hub-transferred');
  await connect();
  await pass(RETURN_MS);
  expect([lines.length, returned.mock.calls.length]).toEqual([3, 0]);

  last().closed();
  await pass(3000);
  await connect();
  await pass(RETURN_MS);
  expect(returned).toHaveBeenCalledOnce();

  line.isConnected = () => false;
  void till.manager.checkHealth('foreground');
  line.isConnected = () => true;
  await connect();
  await pass(RETURN_MS);
  expect(returned).toHaveBeenCalledTimes(2);
  stop();
});

it('is the hub for as long as the cloud says so', async () => {
  roles = ['hub'];
  void till.manager.start(TILL);
  await connect();
  const said = () => publish.mock.calls.map(([, text]) => JSON.parse(text).connected);
  await pass(60_000);
  expect(said()).toEqual([true, true, true]);
  expect(state().role).toBe('hub');

  roles = ['terminal'];
  till.manager.reconnectNow('hub-transferred');
  await connect();
  await pass(60_000);
  expect(state().role).toBe('terminal');
  expect(said()).toHaveLength(3);
});

it('lets the last of a stop and a start win, also when the good-bye hangs', async () => {
  roles = ['hub'];
  void till.manager.start(TILL);
  await connect();
  publish.mockReturnValue(new Promise(() => {}));
  void till.manager.stop();
  void till.manager.start({ ...TILL, terminalId: 'c3' });
  await pass(4999);
  expect(lines).toHaveLength(1);
  publish.mockResolvedValue();
  await pass(1);
  await connect();
  expect(lines).toHaveLength(2);
  expect(state()).toMatchObject({ connectionState: 'connected', role: 'hub' });

  void till.manager.stop();
  await pass(0);
  expect(JSON.parse(publish.mock.lastCall![1])).toMatchObject({ connected: false, clientId: null });
  expect(state()).toMatchObject({ connectionState: 'disconnected', role: null });
  await pass(120_000);
  expect(lines).toHaveLength(2);
});
