import { executeGraphql, graphqlExecutor } from '../../src/api/execute-graphql';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { createSyncEngine, type SyncEngine } from '../../src/sync/engine/sync-engine';
import { createOrderEventApplier, type OrderEventApplier } from '../../src/sync/live/order-event-applier';
import { ORDER_EVENT_DEBOUNCE_MS } from '../../src/sync/live/use-live-orders';
import { refreshFromServer } from '../../src/sync/pull/manual-sync';
import { createPaymentsLookUp } from '../../src/sync/pull/unknown-payments';
import { keepOrdersPulled } from '../../src/sync/pull/use-open-orders-pull';
import { createFaults } from '../cloud/faults';
import type { Dice } from './dice';
import { mortalDb, unlessItDies } from './mortal-db';
import { HOUSE } from './people/menu';
import { HOUSE_CLOCK, SECOND, type Actor, type Timeline } from './timeline';

/** The app on one till, from its start to its end. */
export interface RunningApp extends Actor {
  db: LocalDb;
  engine: SyncEngine;
  /** Takes what the cloud tells by itself. */
  news: OrderEventApplier;
}

interface TillFacts {
  name: string;
  /** Where its file lies, which has the menu already. */
  directory: string;
  userId: string;
  clockOffMs: number;
  idTokenOf(userId: string): string;
}

/** In statements: an hour or two of work, unless it dies soon after its start. */
const lifeOf = (dice: Dice) => (dice.falls(0.2) ? dice.upTo(1000) : dice.between(0, 40_000));

/** A till that may die before any statement, and is then started again on its file. */
export function createTill(timeline: Timeline, dice: Dice, facts: TillFacts) {
  const { name, directory, userId, idTokenOf } = facts;
  let { clockOffMs } = facts;
  let app: RunningApp | null = null;
  let isMortal = true;
  let deaths = 0;

  const whenQuiet = (quietMs: number) => new Promise<void>((resolve) => void setTimeout(resolve, quietMs));

  function start(): void {
    const actor: Actor = { name, clockOffMs };
    const stopping: (() => void)[] = [];

    function run(): void {
      const file = openTillDb(name, directory);
      // It is the app that dies here, never the machine.
      file.exec('PRAGMA synchronous = OFF');
      let statementsLeft = lifeOf(dice);
      const db = mortalDb(file, () => {
        if (actor.isGone) return false;
        if (!isMortal || (statementsLeft -= 1) >= 0) return true;
        die(file);
        return false;
      });

      const signerToken = async (signer: string) => ({ status: 'ok', idToken: idTokenOf(signer) }) as const;
      const engine = createSyncEngine({ execute: executeGraphql, signerToken, activeUserId: () => userId }, db);
      const payments = createPaymentsLookUp(graphqlExecutor, db, HOUSE);
      const news = createOrderEventApplier({
        db,
        locationId: HOUSE,
        debounceMs: ORDER_EVENT_DEBOUNCE_MS,
        syncTables: async () => {},
        pullEverything: () => void refreshFromServer(db, engine, HOUSE),
        lookForPayments: payments.look,
      });
      stopping.push(engine.stop, engine.subscribe(payments.look), payments.stop);
      stopping.push(keepOrdersPulled(graphqlExecutor, db, engine, HOUSE, whenQuiet), news.dispose);
      engine.start();
      app = Object.assign(actor, { db, engine, news });
    }

    function die(file: LocalDb): void {
      deaths += 1;
      app = null;
      actor.isGone = true;
      // A dead app stops nothing, but this process lives on with all that its tills share.
      for (const stop of stopping) stop();
      timeline.after(dice.between(2, 300) * SECOND, HOUSE_CLOCK, () => {
        file.close();
        start();
      });
    }

    timeline.after(0, actor, () => unlessItDies(run));
  }

  start();
  return {
    name,
    userId,
    faults: createFaults(),
    /** Null while it is dead. */
    app: () => app,
    /** Somebody sets its clock, or the network does. */
    setClock(offMs: number): void {
      clockOffMs = offMs;
      if (app) app.clockOffMs = offMs;
    },
    deaths: () => deaths,
    /** From now on it lives. */
    protect: () => void (isMortal = false),
  };
}

export type Till = ReturnType<typeof createTill>;
