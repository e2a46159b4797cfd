import { execFileSync } from 'node:child_process';
import { createServer, type AddressInfo, type Socket } from 'node:net';
import { once } from 'node:events';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { customSerial } from '../../../src/platform/custom-serial/index';
import { startSerialLine } from './serial-line';

const serial = customSerial!;
const EVERY_BYTE = Array.from({ length: 256 }, (_, byte) => byte);

const server = createServer();
let line: Awaited<ReturnType<typeof startSerialLine>>;
let printer: Socket;
beforeAll(async () => {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const called = once(server, 'connection');
  line = await startSerialLine((server.address() as AddressInfo).port);
  [printer] = (await called) as [Socket];
});
afterAll(() => {
  line.stop();
  server.close();
});

it('passes every byte as it is, at the speed of the printer', async () => {
  await serial.open(line.path, 57_600);
  expect(execFileSync('stty', ['-F', line.path, 'speed'], { encoding: 'utf8' }).trim()).toBe('57600');

  const heard = once(printer, 'data');
  await serial.write(EVERY_BYTE);
  expect([...(await heard)[0]]).toEqual(EVERY_BYTE);

  printer.write(Uint8Array.from(EVERY_BYTE));
  const read: number[] = [];
  while (read.length < EVERY_BYTE.length) read.push(...(await serial.read(5000)));
  expect(read).toEqual(EVERY_BYTE);
});

it('waits for an answer as long as it may, and not at all for what should be there', async () => {
  const timed = async (limitMs: number) => {
    const started = performance.now();
    expect(await serial.read(limitMs)).toEqual([]);
    return performance.now() - started;
  };
  expect(await timed(0)).toBeLessThan(1000);
  const waited = await timed(1450);
  expect(waited).toBeGreaterThan(1400);
  expect(waited).toBeLessThan(2900);

  const answer = serial.read(60_000);
  setTimeout(() => printer.write('OK'), 250);
  expect(String.fromCharCode(...(await answer))).toBe('OK');
});

it('says what it can’t open, and takes nothing once it is closed', async () => {
  await serial.close();
  await expect(serial.write([1])).rejects.toThrow('Bad file descriptor');
  await expect(serial.open('/dev/nessuna', 57_600)).rejects.toThrow('No such file');
  await expect(serial.open(line.path, 12)).rejects.toThrow('Invalid argument');
});
