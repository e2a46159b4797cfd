import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import { expect, it, vi } from 'vitest';
import { bluetooth } from '../../../src/platform/bluetooth/index';
import { handsFree } from '../../../src/platform/hands-free/index';
import { linkToPhone } from '../../../src/platform/hands-free/link-to-phone';
import { sendOverBluetooth } from '../../../src/printers/transports/send-over-bluetooth';
import { startPhone } from '../../devices/phone/phone';
import { startTicketPrinter } from '../../devices/ticket-printer/ticket-printer';
import { countThreads } from './native-side';

const allowed = vi.hoisted(() => async () => true);
vi.mock('../../../src/platform/bluetooth/permissions', () => ({
  requestBluetoothPermissions: allowed,
  hasBluetoothPermissions: allowed,
}));
const paired = { ...bluetooth, isEnabled: allowed };

const sheet = (text: string) => new TextEncoder().encode(text);

it('prints on a paired printer, and isn’t held up by one that takes nothing any more', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const printer = await startTicketPrinter();
  const stuck = createServer({ pauseOnConnect: true }).listen(0, '127.0.0.1');
  await once(stuck, 'listening');
  const before = await countThreads();

  const tooMuch = sheet('~'.repeat(300_000));
  const lost = sendOverBluetooth(`127.0.0.1:${(stuck.address() as AddressInfo).port}`, tooMuch, paired);
  expect(await sendOverBluetooth(`127.0.0.1:${printer.port}`, sheet('Tavolo 12\n'), paired)).toEqual({ ok: true });
  await vi.waitFor(() => expect(printer.sheets.map((paper) => paper.trim())).toEqual(['Tavolo 12']));
  expect(await lost).toMatchObject({ ok: false, reason: 'sent_unconfirmed' });
  await expect.poll(countThreads).toBe(before);
  await printer.stop();
});

it('hears from a paired phone who calls, and when it is gone', async () => {
  const phone = await startPhone();
  const news: string[] = [];
  await linkToPhone(handsFree!.openPipe, phone.address, {
    indicator() {},
    calling: ({ number }) => news.push(number),
    lost: () => news.push('lost'),
  });
  phone.ring({ number: '3471234501' });
  await vi.waitFor(() => expect(news).toEqual(['3471234501']));
  await phone.stop();
  await vi.waitFor(() => expect(news).toEqual(['3471234501', 'lost']));
});
