import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { CatalogPrinter } from '../../store/catalogue/records';
import { createSerialLink } from './create-serial-link';
import { sendOverBluetooth } from './send-over-bluetooth';
import { sendToPrinter } from './send-to-printer';
import { createSunmi } from './sunmi';

const SHEET = new TextEncoder().encode('Tavolo 12');
const never = () => new Promise<never>(() => {});
const slowly = () => new Promise<void>((resolve) => setTimeout(resolve, 7000));
const broken = async () => {
  throw new Error('rotto');
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['a printer that takes the sheet', {}, { ok: true }],
  ['a printer that answers too late', { connect: slowly }, { ok: false, reason: 'timeout', detail: '00:11' }],
  ['a printer that stops in the sheet', { write: never }, { ok: false, reason: 'sent_unconfirmed', detail: '00:11' }],
  ['a permission refused', { requestPermissions: async () => false }, { ok: false, reason: 'permission_denied' }],
  ['no answer about permissions', { requestPermissions: broken }, { ok: false, reason: 'permission_denied' }],
  ['Bluetooth off', { isEnabled: async () => false }, { ok: false, reason: 'bluetooth_disabled' }],
  ['a printer out of range', { connect: never }, { ok: false, reason: 'timeout', detail: '00:11' }],
  ['a printer that is off', { connect: broken }, { ok: false, reason: 'timeout', detail: '00:11' }],
  ['a write refused', { write: async () => false }, { ok: false, reason: 'write_failed', detail: '00:11' }],
  ['a printer that never lets go', { disconnect: never }, { ok: false, reason: 'sent_unconfirmed', detail: '00:11' }],
])('Bluetooth with %s', async (_name, changes, result) => {
  const written: string[] = [];
  const device = {
    requestPermissions: async () => true,
    isEnabled: async () => true,
    connect: async () => {},
    write: async (_address: string, base64: string) => written.push(atob(base64)) > 0,
    disconnect: async () => {},
    ...changes,
  };
  const sent = sendOverBluetooth('00:11', SHEET, device);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await sent).toEqual(result);
  // A sheet that is sent again must not come out of this attempt, too.
  await vi.advanceTimersByTimeAsync(5000);
  if (result.ok) expect(written).toEqual(['Tavolo 12']);
  if ('reason' in result && result.reason === 'timeout') expect(written).toEqual([]);
});

describe('the built-in printer', () => {
  const printer = {
    prepare: vi.fn(async () => {}),
    sendRaw: async () => {},
    readState: async () => ({ state: 1, description: 'funziona' }),
  };

  it('is prepared once for everybody, and again only after a failure', async () => {
    printer.prepare.mockRejectedValueOnce(new Error('assente'));
    const sunmi = createSunmi(printer);
    const absent = { ok: false, reason: 'no_printer_detected', detail: 'prepare' };
    expect(await Promise.all([sunmi.send(SHEET), sunmi.send(SHEET)])).toEqual([absent, absent]);
    expect(await Promise.all([sunmi.send(SHEET), sunmi.send(SHEET)])).toEqual([{ ok: true }, { ok: true }]);
    expect(printer.prepare).toHaveBeenCalledTimes(2);
  });

  it.each<[string, object, object]>([
    ['be prepared', { prepare: never }, { reason: 'no_printer_detected' }],
    ['take the sheet', { sendRaw: never }, { reason: 'sent_unconfirmed' }],
    ['say how it is', { readState: never }, { reason: 'sent_unconfirmed' }],
  ])('keeps nobody waiting when it never answers to %s', async (_what, silent, outcome) => {
    const sent = createSunmi({ ...printer, ...silent }).send(SHEET);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await Promise.race([sent, 'waits'])).toMatchObject({ ok: false, ...outcome });
  });

  it('is prepared again after its service was gone', async () => {
    const sendRaw = vi.fn(async () => {}).mockRejectedValueOnce(new Error('servizio chiuso'));
    const sunmi = createSunmi({ ...printer, sendRaw });
    printer.prepare.mockClear();
    expect([await sunmi.send(SHEET), await sunmi.send(SHEET)]).toMatchObject([
      { reason: 'write_failed' },
      { ok: true },
    ]);
    expect(printer.prepare).toHaveBeenCalledTimes(2);
  });

  it.each([
    [4, 'out_of_paper'],
    [505, 'no_printer_detected'],
    [6, 'write_failed'],
  ])('in state %i after the sheet means %s', async (state, reason) => {
    const sunmi = createSunmi({ ...printer, readState: async () => ({ state, description: 'perché' }) });
    expect(await sunmi.send(SHEET)).toEqual({ ok: false, reason, detail: 'perché' });
  });

  it('may have printed when its state can’t be read', async () => {
    const sunmi = createSunmi({ ...printer, readState: broken });
    expect(await sunmi.send(SHEET)).toEqual({ ok: false, reason: 'sent_unconfirmed', detail: 'rotto' });
  });
});

it('gives up at once on a connection that this build doesn’t know', async () => {
  const printer = { id: 'p1', connectionType: 'usb' as CatalogPrinter['connectionType'], address: null, port: null };
  expect(await sendToPrinter(printer, SHEET)).toEqual({ ok: false, reason: 'unsupported_connection', detail: 'usb' });
});

it('opens no serial port on a device without one', async () => {
  const link = createSerialLink();
  await expect(link.open('/dev/ttyS1', 115_200)).rejects.toThrow('unsupported_connection');
  expect(await link.read(10)).toEqual(new Uint8Array(0));
  await link.close();
});
