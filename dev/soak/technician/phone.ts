import { executeGraphql } from '../../../src/api/execute-graphql';
import type { DocumentFiles } from '../../../src/platform/documents/documents';
import { FailingDisk } from '../../../src/store/db/failing-disk-fixture';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { attachServerContactRecorder, houseNow } from '../../../src/store/server-clock';
import { createSyncEngine, type SyncEngine } from '../../../src/sync/engine/sync-engine';
import { createWorkGestures, type WorkGestures } from '../../../src/works/data/gestures/work-gestures';
import { startFieldWorksPull } from '../../../src/works/data/pull/field-works-loop';
import { pullFieldWorks } from '../../../src/works/data/pull/pull-field-works';
import { workCommandSender } from '../../../src/works/data/send/send-work-command';
import { comeUp } from '../clockwork/come-up';
import type { Dice } from '../clockwork/dice';
import { mortalDb } from '../clockwork/mortal-db';
import { HOUSE } from '../people/menu';
import type { OpenHouse } from '../roaming';
import { HOUSE_CLOCK, SECOND, type Actor } from '../clockwork/timeline';

/** The app on a technician's phone, from its start to its end. */
export interface PhoneApp extends Actor {
  db: LocalDb;
  engine: SyncEngine;
  gestures: WorkGestures;
}

interface PhoneFacts {
  name: string;
  userId: string;
  files: DocumentFiles;
}

/** In statements: half a day, unless it dies soon after its start. */
const lifeOf = (dice: Dice) => (dice.falls(0.3) ? dice.upTo(1000) : dice.between(0, 30_000));

/** A phone whose app may die before any statement, and is then opened again on its file. */
export function createPhone(house: OpenHouse, dice: Dice, { name, userId, files }: PhoneFacts) {
  const { timeline, directory, idTokenOf } = house;
  const disk = new FailingDisk();
  let clockOffMs = 0;
  let app: PhoneApp | null = null;
  let isMortal = true;
  let stop = () => {};

  function start(): void {
    const actor: Actor = { name, clockOffMs };
    const stopping: (() => void)[] = [];
    let close = () => {};
    // A dead app stops nothing, but this process lives on with what its apps share.
    stop = () => {
      app = null;
      actor.isGone = true;
      for (const end of stopping) end();
    };

    function run(): void {
      const file = openTillDb(name, directory, disk.open);
      close = () => file.close();
      file.exec('PRAGMA synchronous = OFF');
      let statementsLeft = lifeOf(dice);
      const db = mortalDb(file, () => {
        if (actor.isGone) return false;
        if (!isMortal || (statementsLeft -= 1) >= 0) return true;
        die();
        return false;
      });
      attachServerContactRecorder(db);
      const activeUserId = () => userId;
      const signerToken = async (signer: string) => ({ status: 'ok', idToken: idTokenOf(signer) }) as const;
      const sender = { execute: executeGraphql, signerToken, activeUserId, sendWork: workCommandSender(files) };
      const engine = createSyncEngine(sender, db);
      stopping.push(engine.stop);
      const { businessId } = house.cloud.state.locations.get(HOUSE)!;
      const at = { db, locationId: HOUSE, now: houseNow };
      const gestures = createWorkGestures({ ...at, businessId, onStored: engine.kick, signerUserId: activeUserId });
      engine.start();
      const asking = { execute: executeGraphql, files, timeZone: 'Europe/Rome', assets: true, activeUserId };
      stopping.push(
        startFieldWorksPull({
          // Whoever asks all phones for a pull does so in their own time.
          pull: () =>
            new Promise((done, fail) => {
              const pull = () => pullFieldWorks({ ...at, ...asking, onResumed: engine.kick }).then(done, fail);
              timeline.after(0, actor, pull);
            }),
          subscribeStatus: engine.subscribe,
          onForeground: () => () => {},
        }),
      );
      app = Object.assign(actor, { db, engine, gestures });
    }

    function die(): void {
      stop();
      timeline.after(dice.between(2, 600) * SECOND, HOUSE_CLOCK, () => {
        close();
        start();
      });
    }

    timeline.after(0, actor, comeUp(run, die));
  }

  start();
  return {
    disk,
    /** Null while it is dead. */
    app: () => app,
    setClock(offMs: number): void {
      clockOffMs = offMs;
      if (app) app.clockOffMs = offMs;
    },
    /** From now on it lives. */
    protect: () => void (isMortal = false),
    close(): void {
      const db = app?.db;
      stop();
      db?.close();
    },
  };
}

export type Phone = ReturnType<typeof createPhone>;
