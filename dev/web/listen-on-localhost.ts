import type { Server } from 'node:http';
import { createServer, type AddressInfo } from 'node:net';

const listen = (server: ReturnType<typeof createServer>, port: number, host: string) =>
  new Promise<void>((done, fail) => server.once('error', fail).listen(port, host, done));

/**
 * Listens on both addresses that browsers know as "localhost", or on none: where one is free, another user of the machine
 * could answer in the till's place.
 */
export async function listenOnLocalhost(server: Server, port: number): Promise<void> {
  await listen(server, port, '127.0.0.1');
  const twin = createServer((socket) => server.emit('connection', socket));
  server.once('close', () => twin.close());
  try {
    await listen(twin, (server.address() as AddressInfo).port, '::1');
  } catch (error) {
    // A machine without this address has nobody there either.
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') return;
    server.close();
    throw error;
  }
}
