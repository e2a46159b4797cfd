import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createUserPool, type UserPoolOptions } from './user-pool';

/** The user pool alone on a free port, for tests of signing in. */
export async function serveUserPool(options: UserPoolOptions) {
  const pool = createUserPool(options);
  const asked: string[] = [];
  let renewalsHeld: Promise<void> | null = null;

  const server = createServer(async (request, response) => {
    const operation = String(request.headers['x-amz-target']).split('.')[1]!;
    asked.push(operation);
    if (operation === 'GetTokensFromRefreshToken') await renewalsHeld;
    await pool.handle(request, response);
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));

  return {
    ...pool,
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    /** The operations asked for, in order. */
    asked,
    /** Keeps renewals waiting until the answer is called. */
    holdRenewals(): () => void {
      const { promise, resolve } = Promise.withResolvers<void>();
      renewalsHeld = promise;
      return resolve;
    },
    stop: () =>
      new Promise<void>((done) => {
        server.close(() => done());
        server.closeAllConnections();
      }),
  };
}

export type ServedUserPool = Awaited<ReturnType<typeof serveUserPool>>;
