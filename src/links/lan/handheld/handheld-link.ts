import { serverAnswered } from '../../../api/graphql-executor';
import type { LanPlace } from '../../../platform/discovery/discovery';
import { messageOf } from '../../../domain/message-of';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { TillSession } from '../../../store/session/till-session';
import { linkStateOf, type LinkState } from '../../../sync/link-state';
import type { HandheldLink, MotherAnswer } from '../../../sync/send/handheld/forwarded-command';
import type { TillStandstill } from '../../hub-presence';
import { hearTroubles, ifAny, seenForMother } from '../../troubles/trouble-board';
import type { MotherDiscovery } from '../mother-discovery';
import { LAN_KEYS_REFRESH_MS, refreshLanKeys, usableLanKeys, type LanKey } from '../wire/lan-keys';
import type { LanMessage, MessageOf } from '../wire/lan-message';
import type { ConnectLan } from '../wire/lan-socket';
import { createAckWaiters } from './ack-waiters';
import { shakeHands, type MotherConnection } from './handshake';
import { readMotherAddress, writeMotherAddress } from './mother-address';
import { createToldOrders } from './told-orders';
import { withoutCovers } from './without-covers';

/** Looks for the mother till while there is none, and asks for a sign of life from the one there is. */
const TICK_MS = 5000;
const RESOLVE_TIMEOUT_MS = 3000;
/** Another device may be the mother till by now, and only the cloud can tell where it is. */
const LOST_REFRESH_MS = 60_000;
const LINK_DEAD_AFTER_MS = 12_000;
const LOOK_AGAIN_MS = 30_000;

export interface HandheldLinkDeps {
  db: LocalDb;
  /** Its terminal is the mother till. */
  session: TillSession;
  keys(): LanKey[];
  /** What the cloud knows of the location's network. */
  fetchLan(): Promise<{ keys: LanKey[]; mother: LanPlace | null }>;
  resolve: MotherDiscovery['resolveMother'];
  connect: ConnectLan;
  serverOnline(): boolean;
  onServerStatus(listener: () => void): () => void;
  setState(state: LinkState): void;
  /** Reads one order from the cloud. */
  pullOrder(orderId: string): Promise<unknown>;
  ordersTouched(orderIds: string[]): void;
  kickSync(): void;
  /** The mother till has learned something from the cloud, which tells a handheld nothing by itself. */
  cloudNews(): void;
  /** Why nothing prints, as the mother till says again and again; null while it prints. */
  hearStandstill(standstill: TillStandstill | null): void;
}

export function startHandheldLink(deps: HandheldLinkDeps): HandheldLink & { stop(): void } {
  const { db, session } = deps;
  const waiters = createAckWaiters();
  let connection: MotherConnection | null = null;
  let herOrders = createToldOrders(db, session.locationId);
  /**
   * She may be another device than before. Until she has told what she knows, a dish that is to be cooked would reach her
   * without what the one before took of it.
   */
  let hasToldOrders = false;
  let isAsking = false;
  let lookedAt = -Infinity;
  /** As the cloud last told. Where names can't be looked up, nothing else says that she has moved. */
  let cloudAddress: LanPlace | null = null;
  let keysAskedAt = -Infinity;
  /** How much she knew when she last said so. It outlives the connection: she learns more while nobody hears her. */
  let newsThere: string | undefined;
  let isProbing = false;
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const isUp = () => connection !== null && hasToldOrders;

  function publish(): void {
    const isLinked = isUp();
    const serverOnline = deps.serverOnline();
    deps.setState(linkStateOf({ motherConnected: isLinked, motherAccepting: isLinked, serverOnline }));
  }

  function drop(dropped: MotherConnection, reason: string): void {
    if (!dropped.isClosed()) dropped.close();
    if (dropped !== connection) return;
    log.info('lan: collegamento con la cassa madre chiuso', reason);
    connection = null;
    hasToldOrders = false;
    herOrders = createToldOrders(db, session.locationId);
    waiters.giveUp();
    publish();
  }

  function hear(message: LanMessage, from: MotherConnection): void {
    if (message.type === 'welcome' && !message.accepting) drop(from, message.reason ?? 'not accepting');
    if (message.type === 'orders') takeOrders(message, from);
    if (message.type === 'pong') notePong(message);
    if (message.type !== 'ack') return;
    const { commandId, outcome, notice, printed } = message;
    waiters.settle(commandId, { ...outcome, notice, printed });
  }

  function notePong({ news = newsThere, standstill, troubles }: MessageOf<'pong'>): void {
    const isMore = newsThere !== undefined && news !== newsThere;
    newsThere = news;
    deps.hearStandstill(standstill ?? null);
    hearTroubles('mother', troubles);
    if (isMore) deps.cloudNews();
  }

  function takeOrders(orders: MessageOf<'orders'>, from: MotherConnection): void {
    try {
      if (orders.complete && herOrders.tellWhatIsMissing(orders)) deps.kickSync();
      deps.ordersTouched(herOrders.take(orders));
      hasToldOrders = true;
      publish();
      if (orders.complete) void askHowTheyEnded();
    } catch (error) {
      log.error('lan: ordini della cassa madre non applicati', error);
      // She tells of each change once, and lists them all to whoever comes anew.
      drop(from, 'orders not stored');
    }
  }

  function lookAgain(): void {
    lookedAt = steadyNow();
    try {
      deps.ordersTouched(herOrders.takeAgain());
    } catch (error) {
      log.error('lan: ordini della cassa madre non ripresi', error);
    }
    // What the cloud couldn't be asked would keep its table taken for the rest of the evening.
    void askHowTheyEnded();
  }

  async function askHowTheyEnded(): Promise<void> {
    if (isAsking) return;
    isAsking = true;
    try {
      for (const id of herOrders.openByCloudAlone()) {
        if (isStopped || !(await readHowItEnded(id))) break;
      }
    } catch (error) {
      log.error('lan: ordini da rileggere dal server non trovati', error);
    }
    isAsking = false;
  }

  /** While she is there nobody else asks the cloud anything, and so nobody knows whether it can be reached again. */
  async function readHowItEnded(id: string): Promise<boolean> {
    try {
      await deps.pullOrder(id);
      deps.ordersTouched([id]);
      return true;
    } catch (error) {
      log.info('lan: ordine non riletto dal server', id, messageOf(error));
      return serverAnswered(error);
    }
  }

  async function fetchLanKeys(): Promise<LanKey[]> {
    const { keys, mother } = await deps.fetchLan();
    cloudAddress = mother ?? cloudAddress;
    if (mother && !isStopped && !readMotherAddress(db)) writeMotherAddress(db, mother);
    return keys;
  }

  async function candidates(): Promise<LanPlace[]> {
    const resolved = await deps.resolve(session.terminalId, RESOLVE_TIMEOUT_MS);
    const places = [resolved, readMotherAddress(db), cloudAddress].filter((place) => place !== null);
    return places.filter((place, at) => places.findIndex((other) => isSamePlace(place, other)) === at);
  }

  async function findMother(): Promise<void> {
    for (const place of await candidates()) {
      if (isStopped) return;
      const found = await shakeHands({ ...deps, hear, lost: drop }, place);
      // Whoever answers there may have been her, or have her old address.
      if (!found || found === 'refused') continue;
      if (isStopped) return drop(found, 'stopped');
      if (!found.isClosed()) connection = found;
      // Whatever becomes of the note, she is there.
      writeMotherAddress(db, place);
      if (!connection) continue;
      log.info('lan: collegato alla cassa madre', place.address);
      return;
    }
  }

  async function probe(): Promise<void> {
    if (isProbing || isStopped) return;
    isProbing = true;
    try {
      const keys = usableLanKeys(deps.keys());
      if (connection && !connection.isTrusted(keys)) drop(connection, 'key withdrawn');
      if (!connection && keys.length > 0) await findMother();
    } catch (error) {
      log.warn('lan: ricerca della cassa madre non riuscita', error);
    }
    isProbing = false;
    if (!isStopped) publish();
  }

  function tick(): void {
    const refreshMs = connection ? LAN_KEYS_REFRESH_MS : LOST_REFRESH_MS;
    if (deps.serverOnline() && steadyNow() - keysAskedAt >= refreshMs) {
      keysAskedAt = steadyNow();
      void refreshLanKeys(db, fetchLanKeys, () => !isStopped).then(probe);
    }
    if (connection && connection.silentMs() > LINK_DEAD_AFTER_MS) drop(connection, 'no traffic');
    else if (connection?.send({ type: 'ping', ...ifAny('seen', seenForMother()) }) === false)
      drop(connection, 'write failed');
    publish();
    void probe();
    if (steadyNow() - lookedAt >= LOOK_AGAIN_MS) lookAgain();
    timer = setTimeout(tick, TICK_MS);
  }

  const stopFollowing = deps.onServerStatus(publish);
  tick();

  return {
    isUp,
    knowsOrder: (orderId) => herOrders.has(orderId),

    async send(command, snapshot): Promise<MotherAnswer> {
      const to = connection;
      if (!to) return 'unreachable';
      const sentAt = steadyNow();
      const answered = waiters.wait(command.id, (answer) => {
        const heldBy = answer === 'unreachable' ? null : orderOf(answer, command.orderId);
        // She may have gone while this was on its way, and the next one starts from nothing.
        if (heldBy !== null && to === connection) herOrders.awaitNews(heldBy);
      });
      const isAdopted = snapshot === null || to.send({ type: 'adoptOrder', snapshot });
      if (!isAdopted || !to.send({ type: 'command', cmd: withoutCovers(db, command) })) {
        waiters.settle(command.id, 'unreachable');
        drop(to, 'write failed');
      }
      const answer = await answered;
      // The guests wait: a till that has said nothing at all since then gets no second command.
      const hasHung = answer === 'unreachable' && to.silentMs() >= steadyNow() - sentAt;
      if (hasHung) drop(to, 'no answer');
      return answer;
    },

    stop() {
      if (isStopped) return;
      isStopped = true;
      clearTimeout(timer);
      stopFollowing();
      if (connection) drop(connection, 'stopped');
    },
  };
}

const isSamePlace = (one: LanPlace, other: LanPlace) => one.address === other.address && one.port === other.port;

/** The order that the mother till holds by her answer. */
function orderOf(answer: Exclude<MotherAnswer, 'unreachable'>, askedId: string | null): string | null {
  if (answer.result === 'refused') return null;
  return answer.result === 'accepted' ? askedId : (answer.orderId ?? askedId);
}
