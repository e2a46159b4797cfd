import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { cloudCardDesks, watchCardOutcomes } from './cloud/cards/cloud-terminals';
import { CLIENT_ID, CLOUD_PATHS } from './cloud/addresses';
import { systemClock } from './cloud/clock';
import { createCloud } from './cloud/cloud';
import { answerAtOfficeDesk } from './cloud/devices/office-desk';
import { osteria } from './cloud/demo/osteria';
import { DEMO_ACCOUNTS } from './cloud/demo/staff';
import { createFaults } from './cloud/faults';
import { openLinks } from './cloud/orders/receipts/digital-copy';
import { serveBroker } from './cloud/mqtt/broker';
import { createCloudHandler, serveSubscriptions } from './cloud/server';
import { createUserPool } from './cloud/sign-in/user-pool';
import { saveOnWeb } from './cloud/works/on-site/fill-on-web';
import { showReports } from './cloud/works/show-reports';
import { startBackOffice } from './devices/back-office';
import { newDoorKey } from './devices/door/door-key';
import { serveDoor } from './devices/door/door';
import { stopListening } from './devices/listen';
import { startPhonesOnDesk } from './devices/phone/phones-on-desk';
import { ereceiptAt } from './devices/fiscal-printer/ereceipt-page';
import { createLan } from './devices/lan';
import { createTagsOnDesk } from './devices/nfc/tags-on-desk';
import { startRestaurantDevices } from './devices/restaurant-devices';
import { listenOnLocalhost } from './web/listen-on-localhost';
import { createPageHandler } from './web/page-server';

interface WorldOptions {
  /** The folder of the till's page; without one the world has only the cloud. */
  page?: string;
  port?: number;
  backOfficePort?: number;
  business?: Parameters<typeof createCloud>[0];
  /** Opens the restaurant's devices to the page; the address carries it. */
  doorKey?: string;
  /** Sees whatever the printers print. */
  show?: (printer: string, paper: string[]) => void;
}

/** Everything a till talks to, on this machine: the page itself, the cloud and the devices of the restaurant. */
export async function startWorld(options: WorldOptions = {}) {
  const { page, port = 0, business = osteria(), doorKey = newDoorKey(), show } = options;
  const faults = createFaults();
  const now = () => Date.now() + faults.clockOffMs;
  const devices = await startRestaurantDevices(business, { now, show });
  const phones = await startPhonesOnDesk();
  const cloud = createCloud(devices.business, { ...systemClock, now });
  const backOffice = await startBackOffice((path) => saveOnWeb(cloud, path), options.backOfficePort);
  openLinks(cloud, (url) => ereceiptAt(devices.fiscalPrinters.values(), url));
  if (show) showReports(cloud, show);
  const userPool = createUserPool({ clientId: CLIENT_ID, users: DEMO_ACCOUNTS, now });

  const answerAsCloud = createCloudHandler({ cloud, faults, userPool });
  const servePage = page === undefined ? null : createPageHandler(page);
  const lan = createLan();
  const tags = createTagsOnDesk(lan.device('').tags);
  /** Where somebody plays those around the till. */
  const desks = [phones.answer, tags.answer, answerAtOfficeDesk(cloud.state)];
  const server = createServer(async (request, response) => {
    if (desks.some((answer) => answer(request, response)) || (await answerAsCloud(request, response))) return;
    if (servePage) servePage(request, response);
    else response.writeHead(404).end();
  });
  // Node leaves such a line to whoever takes it: one that breaks before that would end the process.
  server.on('upgrade', (_request, socket) => socket.on('error', () => socket.destroy()));
  const subscriptions = serveSubscriptions(server, cloud);
  const broker = await serveBroker(server, cloud);
  for (const desk of cloudCardDesks(cloud)) devices.guestPage.add(desk);
  const stopOutcomes = watchCardOutcomes(cloud, ({ locationId, terminalId, clientRequestId }) =>
    broker.publish(`locations/${locationId}/terminals/${terminalId}/card-outcomes`, { clientRequestId }),
  );
  await listenOnLocalhost(server, port);

  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  const door = serveDoor(server, { key: doorKey, origin: url, lan });
  return {
    url,
    /** Where the till opens in a browser; only a page opened from here reaches the printers. */
    tillAddress: `${url}/#door=${doorKey}`,
    /** Another device of the restaurant in the same browser: each host name keeps files of its own. */
    addressOf: (device: string) => `${url.replace('//', `//${device}.`)}/#door=${doorKey}`,
    cloudUrl: url + CLOUD_PATHS.graphql,
    signInUrl: url + CLOUD_PATHS.signIn,
    cloud,
    faults,
    broker,
    devices,
    lan,
    phones,
    backOffice,
    userPool,
    accounts: DEMO_ACCOUNTS,
    /** Breaks the lines of all subscriptions. */
    cutSubscriptions: subscriptions.cut,
    async stop(): Promise<void> {
      door.stop();
      stopOutcomes();
      await subscriptions.stop();
      await broker.stop();
      await stopListening(server, () => server.closeAllConnections());
      await Promise.all([devices.stop(), phones.stop(), backOffice.stop()]);
    },
  };
}

export type World = Awaited<ReturnType<typeof startWorld>>;
