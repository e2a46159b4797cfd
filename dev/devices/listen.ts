import type { AddressInfo, Server } from 'node:net';

/** Listens on the wanted port, or on a free one when another world has it; answers which. */
export async function listen(server: Server, port: number | null): Promise<number> {
  const tryPort = (wanted: number) =>
    new Promise<void>((done, fail) => {
      server.once('error', fail);
      server.listen(wanted, '127.0.0.1', () => {
        server.off('error', fail);
        done();
      });
    });
  await tryPort(port ?? 0).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE') throw error;
    return tryPort(0);
  });
  return (server.address() as AddressInfo).port;
}

/** Ends once `hangUp` has ended the lines that were still open. */
export async function stopListening(server: Server, hangUp: () => void): Promise<void> {
  const closed = new Promise((done) => server.close(done));
  hangUp();
  await closed;
}
