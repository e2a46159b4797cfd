import { copyFileSync, existsSync } from 'node:fs';
import { join } from 'node:path';
import { isCloudUp } from '../../../src/api/cloud-line';
import { executeGraphql, graphqlExecutor } from '../../../src/api/execute-graphql';
import { serverAnswered } from '../../../src/api/graphql-executor';
import type { IdTokenResult } from '../../../src/api/id-token';
import { watchTroubles } from '../../../src/issues/troubles/watch-troubles';
import { lanEndsOf } from '../../../src/links/lan/lan-ends';
import { createLanMount } from '../../../src/links/lan/lan-mount';
import { FailingDisk } from '../../../src/store/db/failing-disk-fixture';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { writeSessionChoice } from '../../../src/store/settings/session-choice';
import { SETTING_KEYS } from '../../../src/store/settings/setting-keys';
import { writeSetting } from '../../../src/store/settings/settings';
import { createSyncEngine, type SyncEngine } from '../../../src/sync/engine/sync-engine';
import type { OrderEventApplier } from '../../../src/sync/live/order-event-applier';
import { askAs } from '../../cloud/ask-as';
import { PosLanKeysDocument } from '../../../src/api/operations/tills/lan';
import { comeUp } from '../clockwork/come-up';
import type { Dice } from '../clockwork/dice';
import { mortalDb } from '../clockwork/mortal-db';
import { hearCloud } from '../lines/hear-cloud';
import { keepUp } from '../lines/keep-up';
import { HOUSE } from '../people/menu';
import type { OpenHouse } from '../roaming';
import { HOUSE_CLOCK, MINUTE, SECOND, type Actor } from '../clockwork/timeline';
import { lanDeviceOf, MOTHER_SESSION, motherOf } from './mother';
import type { RadioDevice } from './radio';

/** The app on a handheld, from its start to its end. */
export interface HandheldApp extends Actor {
  db: LocalDb;
  engine: SyncEngine;
  news: OrderEventApplier;
}

interface HandheldFacts {
  name: string;
  userId: string;
  device: RadioDevice;
}

/** In statements: a handheld is in a pocket, and gets closed more often than a till. */
const lifeOf = (dice: Dice) => (dice.falls(0.2) ? dice.upTo(1000) : dice.between(0, 30_000));

/** Begins with what its mother till has of the menu, as everybody does who chooses her. */
function makeFile({ directory, tills, cloud }: OpenHouse, { name, userId }: HandheldFacts): void {
  if (existsSync(join(directory, name))) return;
  copyFileSync(join(directory, motherOf({ tills }).name), join(directory, name));
  const db = openTillDb(name, directory);
  const { posLanKeys } = askAs(cloud, userId)(PosLanKeysDocument, { locationId: HOUSE }).data!;
  writeSessionChoice(db, { ...MOTHER_SESSION, mode: 'handheld' });
  writeSetting(db, SETTING_KEYS.lanKeys, JSON.stringify(posLanKeys));
  writeSetting(db, SETTING_KEYS.operatorUserId, userId);
  db.close();
}

/** A handheld whose app may die before any statement, and is then opened again on its file. */
export function createHandheld(house: OpenHouse, dice: Dice, facts: HandheldFacts) {
  const { timeline, directory, idTokenOf } = house;
  const { name, userId, device } = facts;
  const disk = new FailingDisk();
  let clockOffMs = 0;
  let app: HandheldApp | null = null;
  let isMortal = true;
  let end = () => {};

  function start(): void {
    const actor: Actor = { name, clockOffMs };
    const stopping: (() => void)[] = [];

    function run(): void {
      const file = openTillDb(name, directory, disk.open);
      file.exec('PRAGMA synchronous = OFF');
      end = () => {
        app = null;
        actor.isGone = true;
        // A dead app stops nothing, but this process lives on with what its apps share.
        for (const stop of stopping) stop();
        file.close();
      };
      let statementsLeft = lifeOf(dice);
      const db = mortalDb(file, () => {
        if (actor.isGone) return false;
        if (!isMortal || (statementsLeft -= 1) >= 0) return true;
        die();
        return false;
      });
      // Whoever approves something here is seldom at work here: their session has to be renewed first.
      const canRenew = () => executeGraphql(PosLanKeysDocument, { locationId: HOUSE }).then(Boolean, serverAnswered);
      const signerToken = async (signer: string): Promise<IdTokenResult> =>
        isCloudUp() !== false || (await canRenew())
          ? { status: 'ok', idToken: idTokenOf(signer) }
          : { status: 'unavailable' };
      const engine = createSyncEngine({ execute: executeGraphql, signerToken, activeUserId: () => userId }, db);
      const { news, stop } = hearCloud(db, engine);
      const printsNothing = async () => ({ ok: true });
      stopping.push(engine.stop, stop, keepUp(db, engine, { resumePrintJobs: printsNothing, hearsNews: false }));
      engine.start();
      const watched = {
        db,
        locationId: HOUSE,
        executor: graphqlExecutor,
        printing: () => null,
        tellTills: async () => {},
      };
      stopping.push(watchTroubles({ ...watched, lookEveryMs: MINUTE }));
      const mount = createLanMount(lanEndsOf({ db, engine, executor: graphqlExecutor, ...lanDeviceOf(device) }));
      stopping.push(() => void mount.stop());
      mount.update({ ...MOTHER_SESSION, handheld: true });
      app = Object.assign(actor, { db, engine, news });
    }

    function die(): void {
      const bury = end;
      end = () => {};
      app = null;
      actor.isGone = true;
      timeline.after(0, HOUSE_CLOCK, bury);
      timeline.after(dice.between(2, 300) * SECOND, HOUSE_CLOCK, start);
    }

    timeline.after(0, actor, comeUp(run, die));
  }

  makeFile(house, facts);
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
    switchOff: () => end(),
  };
}

export type Handheld = ReturnType<typeof createHandheld>;
