import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it } from 'vitest';
import { listenOnLocalhost } from './listen-on-localhost';

const portOf = (server: ReturnType<typeof createServer>) => (server.address() as AddressInfo).port;

it('answers on both addresses, and not at all where somebody else has one', async () => {
  const till = createServer((_request, response) => response.end('till'));
  await listenOnLocalhost(till, 0);
  for (const host of ['127.0.0.1', '[::1]']) {
    expect(await (await fetch(`http://${host}:${portOf(till)}`)).text()).toBe('till');
  }

  const stranger = createServer().listen(0, '::1');
  await once(stranger, 'listening');
  const late = createServer();
  await expect(listenOnLocalhost(late, portOf(stranger))).rejects.toMatchObject({ code: 'EADDRINUSE' });
  expect(late.listening).toBe(false);
  for (const server of [till, stranger]) {
    server.closeAllConnections();
    server.close();
  }
});
