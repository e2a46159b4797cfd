import { noteCloudNews } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosHandheldLanDocument,
  PosLanKeysDocument,
  ReportTerminalLanAddressDocument,
} from '../../api/operations/tills/lan';
import { productPick } from '../../menu/product-pick';
import type { LocalDb } from '../../store/local-db';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import type { LinkState } from '../../sync/link-state';
import type { OrdersTouchedListener } from '../../sync/outbox/orders-touched';
import { pullOrder } from '../../sync/pull/pull-orders';
import { handheldRoad } from '../../sync/send/handheld/handheld-road';
import { startHandheldLink } from './handheld/handheld-link';
import type { TillStandstill } from '../hub-presence';
import type { LanEnds } from './lan-mount';
import type { MotherDiscovery } from './mother-discovery';
import { startMotherServer } from './mother/mother-server';
import { readLanKeys } from './wire/lan-keys';
import type { ConnectLan, ListenLan } from './wire/lan-socket';

export interface LanTill {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick' | 'status' | 'subscribe' | 'setRoad'>;
  executor: GraphqlExecutor;
  network: { connect: ConnectLan; listen: ListenLan; discovery: MotherDiscovery };
  setLinkState(state: LinkState): void;
  noteOrdersTouched(orderIds: readonly string[]): void;
  subscribeOrdersTouched(listener: OrdersTouchedListener): () => void;
  /** Why nothing prints for the handhelds of this till. */
  standstill(): TillStandstill | null;
  /** The same on a handheld, by its mother till's word. */
  hearStandstill(standstill: TillStandstill | null): void;
}

/** Both ends as this device would be them. */
export function lanEndsOf(till: LanTill): LanEnds {
  const { db, engine, executor, network } = till;
  const keys = () => readLanKeys(db);

  return {
    startMother: ({ terminalId, locationId }, { session, onSessionChange }) =>
      startMotherServer({
        db,
        session,
        onSessionChange,
        keys,
        ...network,
        onOrdersTouched: till.subscribeOrdersTouched,
        standstill: till.standstill,
        kickSync: engine.kick,
        fetchLanKeys: async () => (await executor.execute(PosLanKeysDocument, { locationId })).posLanKeys,
        reportAddress: (address, port) =>
          executor.execute(ReportTerminalLanAddressDocument, { input: { terminalId, locationId, address, port } }),
      }),

    startHandheld(session) {
      const { terminalId, locationId } = session;
      let linkState: LinkState | null = null;
      const link = startHandheldLink({
        db,
        session,
        keys,
        async fetchLan() {
          const { posLanKeys, terminals } = await executor.execute(PosHandheldLanDocument, { locationId });
          const { lanAddress, lanPort } = terminals.find(({ id }) => id === terminalId) ?? {};
          return { keys: posLanKeys, mother: lanAddress && lanPort ? { address: lanAddress, port: lanPort } : null };
        },
        resolve: network.discovery.resolveMother,
        connect: network.connect,
        // Until somebody has tried, the internet is taken to be there.
        serverOnline: () => engine.status().online || !engine.status().contacted,
        onServerStatus: engine.subscribe,
        setState(state) {
          if (state === linkState) return;
          linkState = state;
          till.setLinkState(state);
          // What has waited for her goes to her at once.
          if (state === 'mother') engine.kick();
        },
        pullOrder: (orderId) => pullOrder(executor, db, locationId, orderId),
        ordersTouched: till.noteOrdersTouched,
        kickSync: engine.kick,
        cloudNews: noteCloudNews,
        hearStandstill: till.hearStandstill,
      });
      const actorUserId = () => readSetting(db, SETTING_KEYS.operatorUserId) ?? '';
      engine.setRoad(handheldRoad({ link, actorUserId, productPrice: productPick }));
      return () => {
        engine.setRoad(null);
        link.stop();
        till.hearStandstill(null);
      };
    },
  };
}
