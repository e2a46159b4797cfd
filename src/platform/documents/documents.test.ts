import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import { deleteFolder, documentFiles as files } from './index.node';

it('keeps, takes over, sends and forgets files', async () => {
  let received = '';
  const server = createServer(async (request, response) => {
    const body = await buffer(request);
    received = `${JSON.stringify(request.headers)}\n${body}`;
    response.writeHead(403).end();
  });
  await new Promise<void>((resolve) => void server.listen(0, resolve));
  const url = `http://localhost:${(server.address() as AddressInfo).port}/`;

  const drawn = await files.writeBase64('photos', 'a.png', btoa('ciao'));
  const copy = await files.moveInto('photos', 'b.png', drawn.uri);
  expect(copy.size).toBe(4);
  expect([await files.exists(drawn.uri), await files.exists(copy.uri)]).toEqual([false, true]);

  const file = { uri: copy.uri, name: 'firma.png', contentType: 'image/png' };
  const fields = [{ name: 'key', value: 'k' }];
  expect(await files.postForm({ url, fields, file, timeoutMs: 5000 })).toBe(403);
  expect(received).toMatch(/name="key"\s+k\s[^]*name="file"; filename="firma.png"\s+Content-Type: image\/png\s+ciao/);
  expect(received).not.toMatch(/authorization|x-client/i);

  await files.delete(copy.uri);
  await files.delete(copy.uri);
  await deleteFolder('photos');
  expect(await files.exists(copy.uri)).toBe(false);
  server.close();
});
