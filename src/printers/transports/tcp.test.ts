import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startTicketPrinter, type TicketPrinter } from '../../../dev/devices/ticket-printer/ticket-printer';
import { probeOverTcp } from './probe-over-tcp';
import { sendOverTcp } from './send-over-tcp';

const HOST = '127.0.0.1';
const sheet = new TextEncoder().encode('Tavolo 12\n');

let printer: TicketPrinter;
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  printer = await startTicketPrinter();
});
afterEach(async () => {
  vi.useRealTimers();
  await printer.stop();
});

it('sends a sheet, and says so once the printer has closed the connection', async () => {
  expect(await sendOverTcp(HOST, printer.port, sheet)).toEqual({ ok: true });
  expect(printer.sheets.map((paper) => paper.trim())).toEqual(['Tavolo 12']);
});

it('doesn’t know what became of a sheet when the printer never closes or breaks off after it', async () => {
  printer.next('reset');
  expect(await sendOverTcp(HOST, printer.port, sheet)).toMatchObject({ ok: false, reason: 'sent_unconfirmed' });
  expect(printer.sheets).toHaveLength(1);

  printer.state.hasPaper = false;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const sent = sendOverTcp(HOST, printer.port, sheet);
  await vi.waitFor(() => expect(printer.state.lostSends).toBe(1));
  vi.advanceTimersByTime(10_000);
  expect(await sent).toEqual({ ok: false, reason: 'sent_unconfirmed', detail: `${HOST}:${printer.port}` });
});

it('reaches no printer that is off, and prints nothing on one that it only looks for', async () => {
  expect(await probeOverTcp(HOST, printer.port)).toEqual({ ok: true });
  expect(printer.sheets).toEqual([]);
  await printer.stop();
  const off = { ok: false, reason: 'unreachable', detail: expect.stringMatching(/refused/i) };
  expect(await probeOverTcp(HOST, printer.port)).toEqual(off);
  expect(await sendOverTcp(HOST, printer.port, sheet)).toEqual(off);
  const nowhere = { ok: false, reason: 'unreachable', detail: 'indirizzo vuoto' };
  expect([await probeOverTcp(''), await sendOverTcp('', null, sheet)]).toEqual([nowhere, nowhere]);
  expect(await sendOverTcp(HOST, 70_000, sheet)).toMatchObject({ ok: false, reason: 'unreachable' });
});
