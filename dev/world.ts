import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { CLIENT_ID, CLOUD_PATHS } from './cloud/addresses';
import { systemClock } from './cloud/clock';
import { createCloud } from './cloud/cloud';
import { osteria } from './cloud/demo/osteria';
import { DEMO_ACCOUNTS } from './cloud/demo/staff';
import { createFaults } from './cloud/faults';
import { createCloudHandler, serveSubscriptions } from './cloud/server';
import { createUserPool } from './cloud/sign-in/user-pool';
import { createPageHandler } from './web/page-server';

interface WorldOptions {
  /** The folder of the till's page; without one the world has only the cloud. */
  page?: string;
  port?: number;
  business?: Parameters<typeof createCloud>[0];
}

/** Everything a till talks to, on this machine: the page itself, the cloud and the devices of the restaurant. */
export async function startWorld({ page, port = 0, business = osteria() }: WorldOptions = {}) {
  const faults = createFaults();
  const now = () => Date.now() + faults.clockOffMs;
  const cloud = createCloud(business, { ...systemClock, now });
  const userPool = createUserPool({ clientId: CLIENT_ID, users: DEMO_ACCOUNTS, now });

  const answerAsCloud = createCloudHandler({ cloud, faults, userPool });
  const servePage = page === undefined ? null : createPageHandler(page);
  const server = createServer(async (request, response) => {
    if (await answerAsCloud(request, response)) return;
    if (servePage) servePage(request, response);
    else response.writeHead(404).end();
  });
  const subscriptions = serveSubscriptions(server, cloud);
  await new Promise<void>((done, fail) => server.once('error', fail).listen(port, '127.0.0.1', done));

  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  return {
    /** Where the till opens in a browser. */
    url,
    cloudUrl: url + CLOUD_PATHS.graphql,
    signInUrl: url + CLOUD_PATHS.signIn,
    cloud,
    faults,
    userPool,
    accounts: DEMO_ACCOUNTS,
    /** Breaks the lines of all subscriptions. */
    cutSubscriptions: subscriptions.cut,
    async stop(): Promise<void> {
      await subscriptions.stop();
      const closed = new Promise((done) => server.close(done));
      server.closeAllConnections();
      await closed;
    },
  };
}

export type World = Awaited<ReturnType<typeof startWorld>>;
