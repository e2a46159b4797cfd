import { createServer, type AddressInfo } from 'node:net';
import { expect, it } from 'vitest';
import { sendOnce } from './send-once';

it('hangs up on a device whose answer never ends', async () => {
  const server = createServer((socket) => {
    const goOn = () => {
      while (!socket.destroyed && socket.write('<response>'.repeat(1000)));
    };
    socket.on('drain', goOn).on('error', () => {});
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    goOn();
  });
  await new Promise<void>((ready) => void server.listen(0, '127.0.0.1', ready));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  await expect(sendOnce({ method: 'GET', url, timeoutMs: 20_000 })).rejects.toMatchObject({
    kind: 'cut',
    message: 'la risposta non finisce mai',
  });
  await new Promise((closed) => server.close(closed));
});
