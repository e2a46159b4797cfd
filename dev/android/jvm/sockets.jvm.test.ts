import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Server } from 'node:net';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { listenTcp, openTcp } from '../../../src/platform/tcp/index';
import type { TcpTarget } from '../../../src/platform/tcp/tcp';
import { countThreads } from './native-side';

const HOST = '127.0.0.1';
const BYTES = new TextEncoder().encode('Tavolo 12\n');

/** What is heard from one that says its piece and hangs up. */
function call(target: Partial<TcpTarget> & { port: number }): Promise<string> {
  let heard = '';
  return new Promise((resolve) =>
    openTcp(
      { host: HOST, connectTimeoutMs: 20_000, ...target },
      {
        connected: (socket) =>
          socket.write(BYTES, (error) => {
            heard += error?.message ?? '';
            socket.end();
          }),
        received: (bytes) => void (heard += new TextDecoder().decode(bytes)),
        failed: () => void (heard += 'failed'),
        closed: () => resolve(heard),
      },
    ),
  );
}

let server: Server;
let port: number;
beforeEach(async () => {
  server = createServer({ allowHalfOpen: true }, (socket) => socket.on('error', () => {}).pipe(socket)).listen(0, HOST);
  await once(server, 'listening');
  ({ port } = server.address() as AddressInfo);
});
afterEach(() => server.close());

/** A device that takes no more connections, as one that is off does: whoever tries waits. */
async function startDeafDevice() {
  const deaf = spawn(process.execPath, [
    '-e',
    `require('net').createServer().listen({ port: 0, host: '${HOST}', backlog: 1 }, function () { console.log(this.address().port) })`,
  ]);
  const [line] = await once(createInterface(deaf.stdout), 'line');
  deaf.kill('SIGSTOP');
  const queue = [1, 2].map(() => connect(Number(line), HOST).on('error', () => {}));
  await Promise.all(queue.map((first) => once(first, 'connect')));
  return { port: Number(line), stop: () => deaf.kill('SIGKILL') };
}

it('leaves nothing of a day’s connections', { timeout: 120_000 }, async () => {
  const before = await countThreads();
  const answers = new Set<string>();
  const line = async () => {
    for (let count = 0; count < 500; count += 1) answers.add(await call({ port }));
  };
  await Promise.all(Array.from({ length: 20 }, line));
  expect([...answers]).toEqual(['Tavolo 12\n']);
  await expect.poll(countThreads).toBe(before);
});

it('lets nobody wait for devices that are off, and gives up on them in time', async () => {
  const deaf = await startDeafDevice();
  const off = Array.from({ length: 10 }, () => call({ port: deaf.port, connectTimeoutMs: 1500 }));
  const started = performance.now();
  expect(await call({ port })).toBe('Tavolo 12\n');
  expect(performance.now() - started).toBeLessThan(1000);
  expect(await Promise.all(off)).toEqual(off.map(() => 'failed'));

  // Whoever gives up first hears no more than that it is over.
  const heard = await new Promise<string[]>((resolve) => {
    const said: string[] = [];
    const target = { host: HOST, port: deaf.port, connectTimeoutMs: 20_000 };
    openTcp(target, { connected() {}, failed: () => said.push('failed'), closed: () => resolve(said) }).destroy();
  });
  expect(heard).toEqual([]);
  deaf.stop();
});

it('finds the devices next door when only the SIM has internet', async () => {
  let way: string | undefined;
  server.once('connection', ({ remoteAddress }) => void (way = remoteAddress));
  await call({ port });
  expect(way).toBe('127.0.0.2');
});

it('keeps whom it calls and who calls it apart', async () => {
  const greeted: string[] = [];
  const listening = Promise.withResolvers<number>();
  const mother = listenTcp(0, {
    listening: listening.resolve,
    accepted: (caller) => ({
      received: (bytes) => {
        greeted.push(new TextDecoder().decode(bytes));
        caller.write(new TextEncoder().encode('ciao'), () => caller.end());
      },
      failed() {},
      closed() {},
    }),
    failed: listening.reject,
  });
  const own = await listening.promise;
  const calls = Array.from({ length: 10 }, (_, index) => call({ port: index % 2 ? own : port }));
  expect(await Promise.all(calls)).toEqual(calls.map((_, index) => (index % 2 ? 'ciao' : 'Tavolo 12\n')));
  expect(greeted).toHaveLength(5);

  await mother.close();
  const again = Promise.withResolvers<number>();
  const next = listenTcp(own, {
    listening: again.resolve,
    accepted: () => ({ failed() {}, closed() {} }),
    failed: again.reject,
  });
  expect(await again.promise).toBe(own);
  await next.close();
});
