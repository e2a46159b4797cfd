import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createPageHandler } from './web/page-server';

export interface World {
  /** Where the till opens in a browser. */
  url: string;
  stop(): Promise<void>;
}

/** Everything a till talks to, on this machine: the page itself, the cloud and the devices of the restaurant. */
export async function startWorld({ page, port = 0 }: { page: string; port?: number }): Promise<World> {
  const servePage = createPageHandler(page);
  const server = createServer((request, response) => servePage(request, response));
  await new Promise<void>((done, fail) => server.once('error', fail).listen(port, '127.0.0.1', done));
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    stop: () => new Promise((done) => server.close(() => done())),
  };
}
