import { executeGraphql, graphqlExecutor } from '../../src/api/execute-graphql';
import type { GraphqlExecutor } from '../../src/api/graphql-executor';
import { recoverOnBoot } from '../../src/card/ledger/card-tx-moves';
import { createCheckoutServices, type CheckoutServices } from '../../src/checkout/services/checkout-services';
import { watchTroubles } from '../../src/issues/troubles/watch-troubles';
import type { HubDeps } from '../../src/links/hub/hub-deps';
import type { PrintStackDeps } from '../../src/print/stack/print-stack-deps';
import { PRINT_LEDGER_MARKS } from '../../src/print/ledger/upload-answers';
import { FailingDisk } from '../../src/store/db/failing-disk-fixture';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { createSyncEngine, type SyncEngine } from '../../src/sync/engine/sync-engine';
import type { OrderEventApplier } from '../../src/sync/live/order-event-applier';
import type { TicketPrinter } from '../../src/sync/gestures/kitchen/ticket-printer';
import { createFaults } from '../cloud/faults';
import type { KitchenPaper } from './books/kitchen-paper';
import { comeUp } from './clockwork/come-up';
import type { Dice } from './clockwork/dice';
import type { Conversations } from './fiscal/conversations';
import { startPrinting, type Printing } from './fiscal/start-printing';
import { mortalDb } from './clockwork/mortal-db';
import { hearCloud } from './lines/hear-cloud';
import { keepUp } from './lines/keep-up';
import { HOUSE } from './people/menu';
import { HOUSE_CLOCK, MINUTE, SECOND, type Actor, type Timeline } from './clockwork/timeline';

/** The app on one till, from its start to its end. */
export interface RunningApp extends Actor, Pick<Printing, 'stack' | 'hub'> {
  db: LocalDb;
  engine: SyncEngine;
  executor: GraphqlExecutor;
  /** Takes what the cloud tells by itself. */
  news: OrderEventApplier;
  checkout(): CheckoutServices;
}

interface TillFacts {
  name: string;
  terminalId: string;
  /** Where its file lies, which has the menu already. */
  directory: string;
  userId: string;
  clockOffMs: number;
  idTokenOf(userId: string): string;
  conversations: Conversations;
  publish: HubDeps['publish'];
  kitchen: KitchenPaper;
  /** The lines to the card terminals end with the app. */
  hangUp(app: Actor): void;
}

/** What the kitchen's printers answer when a sheet doesn't simply come out. */
const SHEET_TROUBLES = ['out_of_paper', 'sent_unconfirmed', 'timeout', 'unreachable'] as const;

/** In statements: an hour or two of work, unless it dies soon after its start. */
const lifeOf = (dice: Dice) => (dice.falls(0.2) ? dice.upTo(1000) : dice.between(0, 40_000));

/** A till that may die before any statement, and is then started again on its file. */
export function createTill(timeline: Timeline, dice: Dice, facts: TillFacts) {
  const { name, terminalId, directory, userId, idTokenOf, conversations, publish, kitchen, hangUp } = facts;
  let { clockOffMs } = facts;
  const disk = new FailingDisk();
  let app: RunningApp | null = null;
  let file: LocalDb | null = null;
  let bootedAt = timeline.now();
  let isMortal = true;
  let isAway = false;
  let close = () => {};
  let goDark = (_awayMs: number) => {};
  let sentCharge = (): string | null => null;

  const send: PrintStackDeps['send'] = async ({ id }, data) => {
    if (dice.falls(0.05)) return { ok: false, reason: dice.oneOf(SHEET_TROUBLES) };
    kitchen.takeSheets(id, data, name, timeline.now());
    return { ok: true };
  };

  function start(): void {
    const actor: Actor = { name, clockOffMs, bootedAt };
    const stopping: (() => void)[] = [];

    function run(): void {
      const opened = openTillDb(name, directory, disk.open);
      file = opened;
      // It is the app that dies here, never the machine.
      opened.exec('PRAGMA synchronous = OFF');
      sentCharge = () => opened.all<{ id: string }>(`SELECT id FROM card_tx WHERE state = 'sent'`)[0]?.id ?? null;
      close = () => {
        end();
        file = null;
        opened.close();
      };
      goDark = die;
      let statementsLeft = lifeOf(dice);
      const db = mortalDb(opened, () => {
        if (actor.isGone) return false;
        if (!isMortal || (statementsLeft -= 1) >= 0) return true;
        die();
        return false;
      });

      recoverOnBoot(db);
      const signerToken = async (signer: string) => ({ status: 'ok', idToken: idTokenOf(signer) }) as const;
      const cloud = { execute: executeGraphql, signerToken, activeUserId: () => userId };
      const engine = createSyncEngine({ ...cloud, printLedger: PRINT_LEDGER_MARKS }, db);
      const { news, stop } = hearCloud(db, engine);
      stopping.push(engine.stop, stop);
      const executor = graphqlExecutor;
      const sendAlive: typeof send = (printer, data) => (actor.isGone ? new Promise(() => {}) : send(printer, data));
      const till = { db, engine, terminalId, executor, conversations, actor, send: sendAlive, publish };
      const { stack, hub, resumePrintJobs } = startPrinting(till);
      stopping.push(keepUp(db, engine, { resumePrintJobs, hearsNews: true }));
      engine.start();
      const watched = { db, locationId: HOUSE, executor, printing: () => ({ db, stack }), tellTills: async () => {} };
      stopping.push(watchTroubles({ ...watched, lookEveryMs: MINUTE }));
      const { emitReceipt, printCopy, copyRoute } = stack;
      const printing = { emitReceipt, printCopy, copyRoute, noteSkippedPreBill() {}, isHubSilent: () => false };
      const checkout = () =>
        createCheckoutServices({
          db,
          locationId: HOUSE,
          online: engine.status().online,
          printing,
          openCashDrawer() {},
        });
      app = Object.assign(actor, { db, engine, executor, news, stack, hub, checkout });
    }

    function end(): void {
      app = null;
      actor.isGone = true;
      conversations.breakOff();
      hangUp(actor);
      // A dead app stops nothing, but this process lives on with all that its tills share.
      for (const stop of stopping) stop();
    }

    function die(awayMs = dice.between(2, 300) * SECOND): void {
      goDark = () => {};
      kitchen.expectAgain(name, timeline.now());
      end();
      timeline.after(awayMs, HOUSE_CLOCK, () => void (isAway || startAnew()));
    }

    timeline.after(0, actor, comeUp(run, die));
  }

  function startAnew(): void {
    close();
    close = () => {};
    start();
  }

  /** Without a battery, a device's clock begins anew. */
  function resetClock(bootsAt: number): void {
    bootedAt = bootsAt;
    clockOffMs = -bootsAt;
  }

  return {
    name,
    terminalId,
    userId,
    faults: createFaults(),
    disk,
    /** Somebody comes to work. */
    switchOn(): void {
      isMortal = true;
      if (!isAway) start();
    },
    switchOff: () => void (isAway || close()),
    /** It is broken, and nobody can switch it on before it is back. */
    isAway: () => isAway,
    takeAway(): void {
      isAway = true;
      if (app) goDark(0);
    },
    bringBack(): void {
      isAway = false;
      resetClock(timeline.now());
      startAnew();
    },
    /** The charge that it has just noted as sent to a card terminal. */
    sentCharge: () => sentCharge(),
    /** Null while it is dead, or off. */
    app: () => app,
    /** What it has stored, readable while it is dead too. */
    file: () => file,
    isOnline: () => app!.engine.status().online,
    printTicket: ((ticket) => app!.stack.printTicket(ticket)) satisfies TicketPrinter,
    /** Somebody sets its clock, or the network does. */
    setClock(offMs: number): void {
      clockOffMs = offMs;
      if (app) app.clockOffMs = offMs;
    },
    /** Its battery is empty. */
    goDark(awayMs: number): void {
      if (!app) return;
      resetClock(timeline.now() + awayMs);
      goDark(awayMs);
    },
    /** From now on it lives. */
    protect: () => void (isMortal = false),
  };
}

export type Till = ReturnType<typeof createTill>;
