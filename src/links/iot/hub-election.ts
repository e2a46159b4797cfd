import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { IotAccess } from '../../api/operations/tills/iot';
import { isRecord } from '../../domain/json';
import { isSubscribeDenied } from '../../platform/mqtt/mqtt';
import { log } from '../../platform/log';
import { houseNow } from '../../store/server-clock';
import { Observed } from '../../platform/observed';
import { HUB_SILENCE_MS, type HubPresence, type HubPresenceSample, type HubStandstill } from '../hub-presence';
import { hearTroubles, ifAny, troublesForTills } from '../troubles/trouble-board';
import { fetchIotAccess, readIotRoles } from './broker-access';
import { hubBeforeOf, hubIdentityOf, type HubBefore, type HubIdentity, type PresenceReading } from './hub-identity';
import type { IotHubService, IotLinkCallbacks } from './iot-hub-service';
import { hubTopics } from './topics';

/** How long a till waits for the hub's word before it takes the place for empty. */
const HUB_PRESENCE_TIMEOUT_MS = 2000;

export interface IotIdentity {
  locationId: string;
  terminalId: string;
  /** Who is signed in. */
  userId: string;
}

/** What became of a till when it last connected. */
export interface HubRoleReading extends IotIdentity {
  role: 'hub' | 'terminal';
  clientId: string;
  /** The id of this device. */
  deviceToken: string;
  hub: HubIdentity;
  /** Who had the place before, on the hub itself. */
  hubBefore: HubBefore | null;
}

interface ElectionCallbacks extends IotLinkCallbacks {
  /** Throws once somebody else has taken over the line. */
  proceed(): void;
  /** Another till is the location's hub now, and this one was it until now. */
  onHubMoved(): void;
}

interface ElectionDeps {
  service: IotHubService;
  executor: GraphqlExecutor;
  deviceToken(): Promise<string>;
}

const isHubBy = ({ token }: IotAccess): boolean => readIotRoles(token).includes('hub');

export type HubElection = ReturnType<typeof createHubElection>;

/** The cloud says in the token who the hub is; the tills only tell each other. */
export function createHubElection({ service, executor, deviceToken }: ElectionDeps) {
  /** The last word of the location's hub; null on the hub itself, and where nobody can hear it. */
  const presence = new Observed<HubPresenceSample | null>(null);
  let lastReading: HubRoleReading | null = null;
  let standstill: HubStandstill | null = null;

  function noteSample(message: unknown): void {
    if (!isRecord(message)) return;
    const known = presence.get()?.presence;
    const facts = ['timestamp', 'clientId', 'connected'] satisfies (keyof HubPresence)[];
    if (known && facts.every((fact) => known[fact] === message[fact])) return;
    const receivedAt = houseNow().getTime();
    presence.set({ presence: message, receivedAt });
    // The broker keeps the last word of a hub that has been off since last month.
    const isRecent = Math.abs(receivedAt - Number(message.timestamp)) < HUB_SILENCE_MS;
    hearTroubles('hub', isRecent ? message.troubles : []);
  }

  /** Another till may say that it is the hub. One that hasn't heard that it was replaced does too, so the cloud decides. */
  function watchRivals(identity: IotIdentity, { clientId }: IotAccess, onHubMoved: () => void) {
    return async (message: unknown): Promise<void> => {
      if (!isRecord(message) || message.connected !== true || message.clientId === clientId) return;
      try {
        const isHub = isHubBy(await askAccess(identity));
        if (!isHub && lastReading?.role === 'hub') onHubMoved();
      } catch (error) {
        log.info('iot: non si sa ancora chi è l’hub', error);
      }
    };
  }

  const askAccess = async ({ locationId, terminalId }: IotIdentity): Promise<IotAccess> =>
    fetchIotAccess(executor, { locationId, terminalId, deviceId: await deviceToken() });

  /** Answers the first word, and goes on listening for as long as the till is connected. */
  async function readPresence(topic: string, hear: (message: unknown) => void): Promise<PresenceReading> {
    let settle!: (reading: PresenceReading) => void;
    const reading = new Promise<PresenceReading>((done) => {
      settle = done;
    });
    const timer = setTimeout(() => settle({ kind: 'absent' }), HUB_PRESENCE_TIMEOUT_MS);
    try {
      await service.subscribe(topic, (message) => {
        hear(message);
        settle({ kind: 'presence', message });
      });
      return await reading;
    } catch (error) {
      // A word that nobody renews would soon make a healthy hub look silent.
      presence.set(null);
      const isDenied = isSubscribeDenied(error);
      if (isDenied) log.warn('iot: presenza hub negata dal broker', topic);
      else log.warn('iot: presenza hub non leggibile', error);
      return { kind: isDenied ? 'denied' : 'failed' };
    } finally {
      clearTimeout(timer);
    }
  }

  const announce = (till: Pick<HubRoleReading, 'locationId' | 'userId' | 'clientId' | 'deviceToken'>) =>
    service.publish(
      hubTopics(till.locationId).presence,
      {
        connected: true,
        userId: till.userId,
        clientId: till.clientId,
        timestamp: houseNow().getTime(),
        deviceToken: till.deviceToken,
        ...(standstill && { standstill }),
        ...ifAny('troubles', troublesForTills()),
      },
      { retain: true },
    );

  /** The hub says that it is still there. */
  async function republish(): Promise<void> {
    if (lastReading?.role !== 'hub' || !service.isConnected()) return;
    await announce(lastReading).catch((error) => log.warn('iot: battito della presenza hub non pubblicato', error));
  }

  return {
    presence,
    lastReading: () => lastReading,
    republish,

    /** Every till hears at once why nothing prints at the hub; null: it prints. */
    async tellStandstill(now: HubStandstill | null): Promise<void> {
      if (JSON.stringify(now) === JSON.stringify(standstill)) return;
      standstill = now;
      await republish();
    },

    /** Connects, and answers as what. */
    async run(
      identity: IotIdentity,
      { proceed, onHubMoved, ...callbacks }: ElectionCallbacks,
    ): Promise<HubRoleReading> {
      const { locationId, terminalId, userId } = identity;
      const deviceId = await deviceToken();
      proceed();
      const access = await fetchIotAccess(executor, { locationId, terminalId, deviceId });
      proceed();
      const role = isHubBy(access) ? 'hub' : 'terminal';
      await service.connect(access, callbacks);
      if (role === 'hub') presence.set(null);
      const hear = role === 'hub' ? watchRivals(identity, access, onHubMoved) : noteSample;
      const found = await readPresence(hubTopics(locationId).presence, (message) => void hear(message));
      proceed();

      const own = { locationId, terminalId, userId, role, clientId: access.clientId, deviceToken: deviceId } as const;
      const hub: HubIdentity = role === 'hub' ? { known: 'self' } : hubIdentityOf(found, own);
      if (role === 'hub') {
        await announce(own).catch((error) => log.warn('iot: presenza hub non annunciata', error));
        proceed();
      } else if (hub.known === 'other') {
        log.info('iot: hub della sede su un altro terminale', hub.terminalId ?? 'sconosciuto');
      }
      lastReading = { ...own, hub, hubBefore: role === 'hub' ? hubBeforeOf(found, own) : null };
      return lastReading;
    },

    /** The hub says good-bye. */
    async release({ locationId, terminalId, userId }: IotIdentity): Promise<void> {
      lastReading = null;
      if (!service.isConnected()) return;
      const till = { terminalId, deviceToken: await deviceToken() };
      const goodBye = { connected: false, userId, clientId: null, timestamp: houseNow().getTime(), ...till };
      await service.publish(hubTopics(locationId).presence, goodBye, { retain: true });
    },
  };
}
