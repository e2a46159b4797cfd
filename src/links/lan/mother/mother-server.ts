import { messageOf } from '../../../domain/message-of';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { cloudNewsMark } from '../../../store/catalogue/cloud-news';
import { StoredRead } from '../../../store/db/stored-read';
import type { TillSession } from '../../../store/session/till-session';
import type { OrdersTouchedListener } from '../../../sync/outbox/orders-touched';
import type { MotherDiscovery } from '../mother-discovery';
import { LAN_KEYS_REFRESH_MS, refreshLanKeys, usableLanKeys, type LanKey } from '../wire/lan-keys';
import type { LanServer, LanSocket, ListenLan } from '../wire/lan-socket';
import { adoptForwardedOrder } from './adoption/adopt-forwarded-order';
import { applyForwardedCommand } from './adoption/apply-forwarded-command';
import { createOrdersFeed } from './orders-feed';
import { receivePeer, type Peer, type PeerHost } from './peer';

export const LAN_PORT = 47823;
const MAX_CONNECTIONS = 32;
export const ADDRESS_CHECK_MS = 60_000;
/** A reading of the cloud that breaks off has changed orders and tells nobody which. */
const LIST_AGAIN_MS = 60_000;

export interface MotherServerDeps extends Pick<PeerHost, 'standstill'> {
  db: LocalDb;
  /** Null while nobody works at this till. */
  session(): TillSession | null;
  onSessionChange(listener: () => void): () => void;
  keys(): LanKey[];
  listen: ListenLan;
  discovery: MotherDiscovery;
  onOrdersTouched(listener: OrdersTouchedListener): () => void;
  /** Something is queued for the cloud. */
  kickSync(): void;
  fetchLanKeys(): Promise<LanKey[]>;
  /** Tells the cloud, for handhelds that can't find this till by its name. */
  reportAddress(address: string, port: number): Promise<unknown>;
}

/** Serves the handhelds that work for this till. Answers what ends it, which resolves when the port is free. */
export function startMotherServer(deps: MotherServerDeps): () => Promise<void> {
  const { db, session, discovery } = deps;
  const peers = new Set<Peer>();
  let isStopped = false;
  const linkedPeers = () => [...peers].filter((peer) => peer.isLinked());
  const feed = createOrdersFeed({ db, locationId: () => session()?.locationId ?? null, linkedPeers });

  const host: PeerHost = {
    session,
    news: () => cloudNewsMark(db),
    standstill: deps.standstill,
    linked: (peer) => feed.sendAll([peer]),
    command(command, { terminalId }) {
      const applied = applyForwardedCommand(db, command, terminalId);
      const { outcome } = applied;
      if (outcome.result === 'refused') return applied;
      if (outcome.result !== 'duplicate') deps.kickSync();
      const orderId = outcome.result === 'accepted' ? command.orderId : (outcome.orderId ?? command.orderId);
      if (orderId !== null) feed.tellAgain(orderId);
      return applied;
    },
    adopt(snapshot, { locationId }) {
      if (snapshot.locationId !== locationId) return;
      adoptForwardedOrder(db, snapshot);
      feed.touch([snapshot.id]);
    },
    gone: (peer) => void peers.delete(peer),
  };

  function receive(socket: LanSocket): void {
    const keys = usableLanKeys(deps.keys());
    // Whoever holds lines open without being anybody takes them from each other, not from the handhelds.
    if (peers.size >= MAX_CONNECTIONS) [...peers].find((peer) => !peer.isLinked())?.drop();
    if (isStopped || keys.length === 0 || peers.size >= MAX_CONNECTIONS) return socket.close();
    peers.add(receivePeer(socket, keys, host));
  }

  let server: LanServer | null = null;
  /** The app may have been started anew in a process that hasn't given the port back yet. */
  function listen(): void {
    if (server || isStopped) return;
    const opened = deps.listen(LAN_PORT, {
      connection: receive,
      failed() {
        if (server !== opened) return;
        void opened.close();
        server = null;
      },
    });
    server = opened;
  }

  const refreshKeys = () => void refreshLanKeys(db, deps.fetchLanKeys, () => !isStopped);

  let lastAddress: string | null = null;
  let reportedAddress: string | null = null;
  async function checkAddress(): Promise<void> {
    listen();
    const address = await discovery.localIpv4();
    if (isStopped || address === null) return;
    if (lastAddress !== null && lastAddress !== address) refreshKeys();
    lastAddress = address;
    // Without a session somebody else may be this till, and handhelds would be sent here.
    if (address === reportedAddress || session() === null) return;
    try {
      await deps.reportAddress(address, LAN_PORT);
      reportedAddress = address;
    } catch (error) {
      log.info('madre: indirizzo locale non comunicato al server', { error: messageOf(error) });
    }
  }

  let publishedId: string | null = null;
  let publishing = Promise.resolve();
  function publish(): void {
    const terminalId = isStopped ? null : (session()?.terminalId ?? null);
    if (terminalId === publishedId) return;
    publishedId = terminalId;
    publishing = publishing.then(async () => {
      await discovery.unpublishMother();
      if (terminalId !== null && !isStopped) await discovery.publishMother(terminalId, LAN_PORT);
    });
  }

  const dropAll = () => peers.forEach((peer) => peer.drop());

  /** A lost handheld has the keys that the house had then. */
  const storedKeys = new StoredRead(db);
  function dropUntrusted(): void {
    const keys = storedKeys.read(deps.keys);
    for (const peer of peers) if (!peer.isTrusted(keys)) peer.drop();
  }

  const stopListening = [
    storedKeys.follow(dropUntrusted),
    deps.onOrdersTouched((ids) => feed.touch(ids)),
    deps.onSessionChange(() => {
      dropAll();
      publish();
      reportedAddress = null;
      void checkAddress();
    }),
  ];
  refreshKeys();
  void checkAddress();
  const timers = [
    setInterval(() => void checkAddress(), ADDRESS_CHECK_MS),
    setInterval(refreshKeys, LAN_KEYS_REFRESH_MS),
    setInterval(() => feed.sendAll(linkedPeers()), LIST_AGAIN_MS),
  ];
  publish();

  return async () => {
    if (isStopped) return;
    isStopped = true;
    const closed = server?.close();
    dropAll();
    feed.stop();
    timers.forEach(clearInterval);
    stopListening.forEach((stop) => stop());
    publish();
    await Promise.all([closed, publishing]);
  };
}
