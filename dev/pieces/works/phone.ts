import type { LocalStack } from '../../../src/app/root/local-stack';
import { authClient, hydrateAuth, signerTokenFor } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import { activeAccount } from '../../../src/accounts/session/linked-accounts/till-accounts';
import { executeGraphql, setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { documentFiles } from '../../../src/platform/documents';
import { subscribeToForeground } from '../../../src/platform/foreground/subscribe-to-foreground';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { createSyncEngine } from '../../../src/sync/engine/sync-engine';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { startFieldWorksPull } from '../../../src/works/data/pull/field-works-loop';
import { pullFieldWorks } from '../../../src/works/data/pull/pull-field-works';
import { workCommandSender } from '../../../src/works/data/send/send-work-command';
import { DEMO_PASSWORD, staffOf } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';

/** Signs in one of the staff, with all that their phone holds of the works. */
export async function openPhone(who: string): Promise<LocalStack> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn(`${who}@levante.test`, DEMO_PASSWORD);
  const db = openDemoTill();
  const { permissions } = staffOf('levante', [HERE]).grants.find(({ userId }) => userId === who)!;
  for (const permission of permissions) allow(db, permission);
  const sender = { execute: executeGraphql, signerToken: signerTokenFor, sendWork: workCommandSender(documentFiles) };
  const engine = createSyncEngine(sender, db);
  const pull = () =>
    pullFieldWorks({
      db,
      execute: executeGraphql,
      files: documentFiles,
      locationId: HERE,
      timeZone: 'Europe/Rome',
      assets: true,
      now: () => new Date(),
      activeUserId: () => activeAccount()?.userId ?? null,
      onResumed: () => {},
    });
  await pull();
  startFieldWorksPull({ pull, subscribeStatus: engine.subscribe, onForeground: subscribeToForeground });
  engine.start();
  engine.noteServerReached(true);
  return { db, engine };
}
