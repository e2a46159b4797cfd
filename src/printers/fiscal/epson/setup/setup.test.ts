import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { startFiscalPrinter, type FiscalPrinter } from '../../../../../dev/devices/fiscal-printer/fiscal-printer';
import { networkPrinter } from '../../config-fixture';
import type { DriverTime } from '../../driver-time';
import type { RtConfigChange } from '../../readings/configuration';
import { RtUnreachableError } from '../../rt-unreachable-error';
import { EpsonAdapter } from '../epson-adapter';
import { EpsonLine } from '../epson-line';
import { epsonRefusalOf } from './refusals';

let printer: FiscalPrinter;
/** Nobody waits in a test: the time that a driver sleeps is over at once. */
let waited: number;
let onWait: () => Promise<void> | void;
const time: DriverTime = {
  now: () => new Date('2026-03-05T20:30:00+01:00'),
  elapsed: () => waited,
  async sleep(ms) {
    waited += ms;
    await onWait();
  },
};

const connected = async (ereceiptEnabled = false) => {
  const driver = new EpsonAdapter(time);
  await driver.connect(networkPrinter({ vendor: 'epson', port: printer.port, ereceiptEnabled }));
  return driver;
};

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  printer = await startFiscalPrinter({ now: () => time.now().getTime() });
  waited = 0;
  onWait = () => {};
});
afterEach(async () => {
  vi.restoreAllMocks();
  await printer.stop();
});

it('changes the settings of a closed day', async () => {
  const driver = await connected();
  const changes: RtConfigChange[] = [
    { kind: 'datetime', at: '2026-03-05T20:42' },
    { kind: 'vat_rate', index: 4, vatBasisPoints: 600 },
    { kind: 'department', department: 5, vatIndex: 2, description: 'Dolci & "caffe"' },
    { kind: 'header', lines: ['DA MARIO', '', 'Roma'] },
    { kind: 'auto_z', enabled: true, time: '23:55' },
    { kind: 'paper_saving', level: 2 },
    { kind: 'flag', flag: 'x_before_z', enabled: true },
  ];
  for (const change of changes) expect(await driver.configure(change)).toEqual({ ok: true });
  expect(await driver.readSettings()).toMatchObject({
    rtDateTime: '2026-03-05T20:42:00',
    headerLines: ['DA MARIO', '', 'Roma'],
    vatRates: expect.arrayContaining([{ index: 4, vatBasisPoints: 600 }]),
    departments: expect.arrayContaining([{ department: 5, description: 'Dolci & "caffe"', vatIndex: 2 }]),
    switches: { autoZ: { enabled: true, time: '23:55' }, paperSaving: 2, xBeforeZ: true },
  });
  // The rest of a department, its price limits among them, stays as it was.
  expect(printer.settings.departments[4]).toMatch(/9{27}0029{9}0000 {2}00000$/);

  expect(await driver.configure({ kind: 'vat_rate', index: 5, vatBasisPoints: 600 })).toMatchObject({
    code: 'printer_error',
    detail: expect.stringContaining('la stessa percentuale è già su un altro gruppo IVA'),
  });
  const item = { description: 'Caffè', quantity: 1, unitPriceCents: 130, department: 2 };
  const payment = { kind: 'card', description: 'Carta', amountCents: 130 } as const;
  await driver.printReceipt({
    operator: '1',
    customerFiscalId: null,
    lotteryCode: null,
    items: [item],
    discounts: [],
    payment,
  });
  expect(await driver.configure(changes[1]!)).toEqual({ ok: false, code: 'day_open' });
  expect(await driver.configure(changes[5]!)).toEqual({ ok: true });
});

it.each<[RtConfigChange, string]>([
  [{ kind: 'datetime', at: '2026-03-05 20:42' }, 'data e ora non valide'],
  [{ kind: 'vat_rate', index: 10, vatBasisPoints: 600 }, 'gruppo IVA 10'],
  [{ kind: 'vat_rate', index: 1, vatBasisPoints: 10_000 }, 'aliquota 10000 bp'],
  [{ kind: 'department', department: 1, vatIndex: 0, description: '' }, 'gruppo IVA 0'],
  [{ kind: 'department', department: 1, vatIndex: 1, description: 'Caffè' }, 'solo caratteri ASCII'],
  [{ kind: 'header', lines: Array.from({ length: 17 }, () => 'x') }, "17 righe d'intestazione"],
  [{ kind: 'header', lines: ['x', 'y'.repeat(41)] }, 'riga 2 di 41 caratteri'],
  [{ kind: 'auto_z', enabled: true, time: '24:00' }, 'ora «24:00»'],
])('refuses %o before it asks the printer anything', (change, reason) => {
  expect(epsonRefusalOf(change)).toContain(reason);
});

it('switches digital receipts back on, but never off', async () => {
  expect(await (await connected(false)).verifySettings()).toEqual({ status: 'in_sync' });
  expect(await (await connected(true)).verifySettings()).toEqual({
    status: 'diverged',
    setting: 'ereceipt',
    reapplied: { ok: true },
  });
  expect(await (await connected(true)).verifySettings()).toEqual({ status: 'in_sync' });
  expect(await (await connected(false)).verifySettings()).toEqual({ status: 'kept', setting: 'ereceipt' });
});

describe('a restart', () => {
  function loseNextAnswer(): void {
    const post = EpsonLine.prototype.post;
    vi.spyOn(EpsonLine.prototype, 'post').mockImplementationOnce(async function (this: EpsonLine, ...command) {
      await post.apply(this, command);
      throw new RtUnreachableError('cut');
    });
  }

  it.each([
    ['', () => {}],
    [', also when it goes down without an answer', loseNextAnswer],
  ])('ends when the printer is back and has had some quiet%s', async (_how, happens) => {
    const driver = await connected();
    printer.state.restartMs = null;
    happens();
    let isBack = false;
    onWait = async () => {
      if (waited < 30_000 || isBack) return;
      isBack = true;
      await printer.switchOn();
    };
    await driver.restart();
    expect(waited).toBe(40_000);
    expect(await driver.queryHealth()).toBe('ok');
  });

  it('that the printer ignores takes its time all the same', async () => {
    const driver = await connected();
    printer.state.ignoresRestarts = true;
    await driver.restart();
    expect(waited).toBe(30_000);
  });

  it('fails when the printer stays away', async () => {
    const driver = await connected();
    printer.state.restartMs = null;
    await expect(driver.restart()).rejects.toThrow('Stampante non tornata online dopo il riavvio (127.0.0.1)');
    expect(waited).toBe(120_000);
    await expect(driver.readCounters()).rejects.toThrow('Stampante non connessa');
  });
});
