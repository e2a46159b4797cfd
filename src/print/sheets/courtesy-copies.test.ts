/*
 * Runs the print stack on a fresh till database, with a fake device that counts what it is sent
 * and decodes the bytes to text. A test asks for copies, lets the queue drain with `rest`, then
 * looks at the count, the text or the ledger. The database and both records of the device are
 * shared, and are reset before each test. Calling `openTill` again on the same database plays a
 * restart.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { log } from '../../platform/log';
import type { CourtesyCopyRequest } from '../../printers/copies/copy-request';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogDepartment, CatalogPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { clearSetting, writeSetting } from '../../store/settings/settings';
import { createPrintStack } from '../stack/print-stack';

let db: LocalDb;
let sheets: number;
let paper: string;

/**
 * Without a payload the kind is left with no rows, which is how the last test takes away a
 * department or a route.
 */
const catalogue = <Payload>(kind: 'printer' | 'department' | 'terminalPrinterDepartment', payload?: Payload) =>
  replaceCatalog(db, kind, 'trattoria', payload ? [{ id: 'row', payload: payload as never }] : [], '');

beforeEach(() => {
  db = newTillDb();
  sheets = 0;
  paper = '';
  vi.spyOn(log, 'info').mockReturnValue();
  catalogue('printer', { id: 'counter', lineWidth: 48 } as CatalogPrinter);
  catalogue<CatalogDepartment>('department', { id: 'bills', name: 'Preconto', systemType: 'prebill' });
  catalogue('terminalPrinterDepartment', { terminalId: 'till', printerId: 'counter', departmentId: 'bills' });
  // While this setting is absent, `copyRoute` answers that the printers have not been downloaded
  // yet, and no copy is taken on.
  writeSetting(db, SETTING_KEYS.routingSyncedAt, '2026-03-01T12:00:00.000Z');
});

/** A till that has just been opened. */
const openTill = () =>
  createPrintStack(db, 'trattoria', 'till', {
    async send(_printer, data) {
      sheets++;
      paper += new TextDecoder('latin1').decode(data);
      return { ok: true };
    },
    sleep: async () => {},
  });

/** Until the till has done all that it can. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 5));

/**
 * The request carries the present time because a copy that is too old is refused when it comes to
 * be drawn.
 */
const copyOf = (subjectId: string, facts: Partial<CourtesyCopyRequest> = {}): CourtesyCopyRequest => ({
  kind: 'prebill',
  subjectId,
  at: new Date().toISOString(),
  locationName: 'Trattoria',
  lines: [],
  totalCents: 1000,
  serverPaymentId: null,
  emitter: null,
  ...facts,
});

it('prints the pre-bill that somebody asked for right before the till went dark, and prints it once', async () => {
  const killed = openTill();
  expect(killed.printCopy(copyOf('table 4'))).toEqual({ status: 'queued', printerId: 'counter' });
  // The stop comes before any paper, but the request is already in the ledger. The second till
  // prints it from there, and the third must find nothing left to print.
  killed.stop();
  await rest();
  expect(sheets).toBe(0);
  openTill();
  await rest();
  openTill();
  await rest();
  expect(sheets).toBe(1);
});

it('prints a pre-bill whenever somebody asks, and a gift card once', async () => {
  const till = openTill();
  // The offset gives each request its own time. Two pre-bills of the same subject are two jobs,
  // while the second gift card is recognised in spite of its later time, so four requests make
  // three sheets.
  const ask = (kind: 'prebill' | 'gift_card', second: number) =>
    till.printCopy(copyOf('4', { kind, at: new Date(Date.now() + second * 1000).toISOString() })).status;
  expect([ask('prebill', 0), ask('prebill', 1), ask('gift_card', 0), ask('gift_card', 1)]).toEqual([
    'queued',
    'queued',
    'queued',
    'already_known',
  ]);
  await rest();
  expect(sheets).toBe(3);
});

it('prints the code of a gift card, and keeps it from whoever reads the till’s files', async () => {
  await loadAtRestKey(memoryKeyStore());
  // Read once while the sheet waits and once after it is printed. The code must not be legible in
  // the row, yet it reaches the paper in groups of four: REGA00000001 becomes REGA-0000-0001.
  const kept = () => db.all<{ payload: string }>('SELECT payload FROM print_ledger')[0]!.payload;
  const giftCard = { code: 'REGA00000001', expiresAt: '2027-01-01T00:00:00.000Z' };
  openTill().printCopy(copyOf('card', { kind: 'gift_card', giftCard }));
  expect(kept()).not.toContain(giftCard.code);
  await rest();
  expect(paper).toContain('REGA-0000-0001');
  expect(JSON.parse(kept()).giftCard).toEqual({ ...giftCard, code: '' });
});

it.each<{ why: string; lose(till: ReturnType<typeof openTill>): void; reason: RegExp; missing: string | null }>([
  { why: 'stopped', lose: (till) => till.stop(), reason: /fermata/, missing: null },
  {
    why: 'new',
    lose: () => clearSetting(db, SETTING_KEYS.routingSyncedAt),
    reason: /non sono ancora state scaricate/,
    missing: null,
  },
  { why: 'without the department', lose: () => catalogue('department'), reason: /«Preconto»/, missing: 'department' },
  {
    why: 'without a printer',
    lose: () => catalogue('terminalPrinterDepartment'),
    reason: /«Preconto» su questa cassa/,
    missing: 'printer',
  },
])('says before anything is printed that a till is $why', ({ lose, reason, missing }) => {
  const till = openTill();
  // Something is taken away after the till has opened, so the answer must come from a look at the
  // present state and not from what was there at the start.
  lose(till);
  // Asked for a gift card here and for a pre-bill on the next line: both depend on the same
  // department and must give the same reason.
  expect(till.copyRoute('gift_card')).toEqual({ ok: false, reason: expect.stringMatching(reason), missing });
  expect(till.printCopy(copyOf('4'))).toEqual({ status: 'skipped', reason: expect.stringMatching(reason) });
  expect(till.ledger.queued()).toEqual([]);
});
