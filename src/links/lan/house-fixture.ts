import { utf8ToBytes } from '@noble/hashes/utils.js';
import { vi } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { createLan, type LanDevice } from '../../../dev/devices/lan';
import { noteCloudNews } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosLanKeysDocument } from '../../api/operations/tills/lan';
import { productPick } from '../../menu/product-pick';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../store/catalogue/readers/products';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import type { TillSession } from '../../store/session/till-session';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { setActiveTicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { currentLinkState, setLinkState } from '../../sync/link-state';
import { noteOrdersTouched, subscribeOrdersTouched } from '../../sync/outbox/orders-touched';
import { markCommandPrinted, wasCommandPrinted } from '../../sync/outbox/printed-commands';
import { setServerOnlineReader } from '../../sync/outbox/server-online';
import { pullOpenOrders, pullOrder } from '../../sync/pull/pull-orders';
import { handheldRoad } from '../../sync/send/handheld/handheld-road';
import { startHandheldLink, type HandheldLinkDeps } from './handheld/handheld-link';
import type { TillStandstill } from '../hub-presence';
import { motherDiscoveryOver } from './mother-discovery';
import { LAN_PORT, startMotherServer, type MotherServerDeps } from './mother/mother-server';
import { readLanKeys } from './wire/lan-keys';
import { connectLanOver, listenLanOver } from './wire/lan-socket';

const SESSION: TillSession = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' };

/** What a step of the house takes; the sockets between its devices are real, and get a millisecond for it. */
const STEP_MS = 50;
const realTimeout = setTimeout;

const NEWS_MS = 500;
const NOTHING = { applied: [], closed: [] };

type Dish = { name: string; quantity: number };

/**
 * A mother till and a handheld of the osteria by the port, with stores of their own and real sockets between them. Time
 * goes as fast as the sockets allow.
 */
export async function openHouse() {
  const cloud = createCloud(osteria());
  const lan = createLan();
  const ask = executorAs(cloud, 'marta');
  let isOffline = false;
  let silentMs = 0;
  const executor: GraphqlExecutor = {
    async execute(document, variables, options) {
      if (isOffline && silentMs > 0) await new Promise((resume) => setTimeout(resume, silentMs));
      if (isOffline) throw new TypeError('Network request failed');
      return ask.execute(document, variables, options);
    },
  };
  /** Dishes as the cooks read them, whoever printed. */
  const kitchen: string[] = [];
  const cook = (dishes: readonly Dish[]) =>
    kitchen.push(...dishes.flatMap(({ name, quantity }) => Array.from({ length: quantity }, () => name)));

  const dbs = [openTillDb(':memory:'), openTillDb(':memory:')] as const;
  for (const db of dbs) await syncCatalog(ask, db, 'porto');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] });

  async function openDevice(name: string, db: LocalDb, mode: 'till' | 'handheld') {
    writeSessionChoice(db, { ...SESSION, mode });
    writeSetting(
      db,
      SETTING_KEYS.lanKeys,
      JSON.stringify((await ask.execute(PosLanKeysDocument, { locationId: 'porto' })).posLanKeys),
    );
    const engine = createSyncEngine({ execute: executor.execute, activeUserId: () => 'marta' }, db);
    engine.noteServerReached(true);
    engine.start();
    return { db, engine, device: lan.device(name) };
  }

  const mother = { ...(await openDevice('cassa', dbs[0], 'till')), stop: async () => {} };
  const handheld = {
    ...(await openDevice('palmare', dbs[1], 'handheld')),
    stop: () => {},
    /** What it shows of the printing. */
    standstill: null as TillStandstill | null,
  };
  let standstill: TillStandstill | null = null;
  setServerOnlineReader(() => !isOffline);
  setActiveTicketPrinter((sheet) => {
    cook(sheet.items);
    return { status: 'queued' };
  });

  const networkOf = (device: LanDevice) => ({
    connect: connectLanOver(device.openTcp),
    listen: listenLanOver(device.listenTcp),
    discovery: motherDiscoveryOver(device.discovery),
  });
  const serverOn = (device: LanDevice, session: TillSession): MotherServerDeps => ({
    db: mother.db,
    session: () => session,
    onSessionChange: () => () => {},
    keys: () => readLanKeys(mother.db),
    ...networkOf(device),
    onOrdersTouched: subscribeOrdersTouched,
    kickSync: mother.engine.kick,
    fetchLanKeys: async () => readLanKeys(mother.db),
    reportAddress: async () => {},
    standstill: () => standstill,
  });

  /** The hub takes what the cloud has for it, unless the same gesture was printed here. */
  function takePrintJobs(): void {
    if (isOffline) return;
    for (const job of cloud.state.printJobs) {
      cloud.state.printJobs.delete(job.id);
      const { commandId, items } = job.message as { commandId?: string; items: Dish[] };
      // A receipt is none of the cooks' business.
      if (commandId === undefined || wasCommandPrinted(mother.db, commandId)) continue;
      markCommandPrinted(mother.db, commandId, houseInstant(), 'server');
      cook(items);
    }
  }

  /** The mother till hears of what others do, as a till does that is online. */
  let isReading = false;
  let isDeaf = false;
  async function readNews(): Promise<void> {
    if (isReading || isOffline || isDeaf) return;
    isReading = true;
    const { applied, closed } = await pullOpenOrders(executor, mother.db, 'porto').catch(() => NOTHING);
    noteOrdersTouched([...applied, ...closed]);
    isReading = false;
  }
  const listening = setInterval(() => void readNews(), NEWS_MS);

  const house = {
    cloud,
    lan,
    kitchen,
    mother,
    handheld,

    startMother(): void {
      mother.stop = startMotherServer(serverOn(mother.device, SESSION));
    },

    /** Answers where it is, and what ends it. */
    startOtherTill() {
      const device = lan.device('bar');
      const stop = startMotherServer(serverOn(device, { ...SESSION, terminalId: 'porto-cassa-2' }));
      return { place: { address: device.address, port: LAN_PORT }, stop };
    },

    startHandheld(changes: Partial<HandheldLinkDeps> = {}): void {
      const { db, engine, device } = handheld;
      const { connect, discovery } = networkOf(device);
      const link = startHandheldLink({
        db,
        session: { ...SESSION, handheld: true },
        keys: () => readLanKeys(db),
        fetchLan: async () => ({ keys: readLanKeys(db), mother: null }),
        resolve: discovery.resolveMother,
        connect,
        serverOnline: () => engine.status().online,
        onServerStatus: engine.subscribe,
        setState(state) {
          const isLinkedNow = state === 'mother' && currentLinkState() !== 'mother';
          setLinkState(state);
          if (isLinkedNow) engine.kick();
        },
        pullOrder: (orderId) => pullOrder(executor, db, 'porto', orderId),
        // Both stores are in this process: the mother till would take it for her own news.
        ordersTouched: () => {},
        kickSync: engine.kick,
        cloudNews: noteCloudNews,
        hearStandstill: (told) => void (handheld.standstill = told),
        ...changes,
      });
      engine.setRoad(handheldRoad({ link, actorUserId: () => 'marta', productPrice: productPick }));
      handheld.stop = link.stop;
    },

    /** For the whole house. A call fails at once, or after so long. */
    cutInternet(isCut: boolean, failsAfterMs = 0): void {
      isOffline = isCut;
      silentMs = failsAfterMs;
    },

    /** The handheld asks the cloud for an order, as it does while there is no mother till. */
    readOrder: (orderId: string) => pullOrder(executor, handheld.db, 'porto', orderId),

    /** Null: it prints. */
    standStill: (why: TillStandstill | null) => void (standstill = why),

    /** News from the cloud can be late. */
    deafenMother: () => void (isDeaf = true),

    /** Somebody's phone that has found the port. */
    sayNonsense(): void {
      const caller = lan.device('telefono');
      caller.openTcp(
        { host: mother.device.address, port: LAN_PORT, connectTimeoutMs: 1000 },
        {
          connected: (socket) => socket.write(utf8ToBytes('GET / HTTP/1.1\n{"v":1}\nnull\n'), () => {}),
          failed() {},
          closed() {},
        },
      );
    },

    async stop(): Promise<void> {
      clearInterval(listening);
      handheld.stop();
      await mother.stop();
      mother.engine.stop();
      handheld.engine.stop();
      setActiveTicketPrinter(null);
      setLinkState('server');
      vi.useRealTimers();
    },

    /** Goes on until it is so, or for a minute of the house. */
    async until(isSo: () => boolean, limitMs = 60_000): Promise<boolean> {
      for (let passed = 0; passed < limitMs; passed += STEP_MS) {
        if (isSo()) return true;
        await house.pass(STEP_MS);
      }
      return isSo();
    },

    async pass(ms: number): Promise<void> {
      for (let passed = 0; passed < ms; passed += STEP_MS) {
        vi.advanceTimersByTime(STEP_MS);
        await new Promise((resume) => realTimeout(resume, 1));
        takePrintJobs();
      }
    },
  };
  return house;
}

export type House = Awaited<ReturnType<typeof openHouse>>;

/** As a tap on the product adds it. */
export function addDish(db: LocalDb, orderId: string, name: string): string {
  const { id: productId, ...product } = readProducts(db, 'porto').find((sold) => sold.name === name)!;
  const pick = productPick({ ...product, modifierGroups: [] });
  if (pick.kind !== 'add') throw new Error(`${name} isn't sold with one tap`);
  const { unitPriceCents, vatRateBasisPoints } = pick;
  return doAddOrderItem(db, { orderId, productId, name, unitPriceCents, vatRateBasisPoints, quantity: 1 });
}
