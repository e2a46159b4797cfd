import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { clearSetting, writeSetting } from '../../store/settings/settings';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { setActiveTicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { createPrintStack } from './print-stack';

let db: LocalDb;
/** The first word of each sheet, after its printer. */
let paper: string[];
const kick = vi.fn<() => void>();

beforeEach(() => {
  db = newTillDb();
  paper = [];
  kick.mockClear();
  vi.spyOn(log, 'info').mockReturnValue();
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  const places = ['kitchen', 'bar'];
  const printers = places.map((id) => ({ id, name: id, lineWidth: 48 }) as CatalogPrinter);
  const routes = places.map((id) => ({ terminalId: 'till', printerId: id, departmentId: id, copies: 1 }));
  const rows = <Payload>(payloads: Payload[]) => payloads.map((payload, at) => ({ id: places[at]!, payload }));
  replaceCatalog(db, 'printer', 'trattoria', rows(printers), '');
  replaceCatalog(db, 'terminalPrinterDepartment', 'trattoria', rows(routes), '');
  replaceCatalog(db, 'department', 'trattoria', rows(places.map((id) => ({ id, name: id }) as never)), '');
  learnRoutes();
  addOrder(db, 'order');
});

const learnRoutes = () => writeSetting(db, SETTING_KEYS.routingSyncedAt, '2026-03-01T12:00:00.000Z');

const order = (dish: string, ...departments: string[]) =>
  addItem(db, 'order', dish, { name: dish, primaryDepartmentIds: departments });

/** A till that has just been opened. */
function openTill() {
  const stack = createPrintStack(db, 'trattoria', 'till', {
    kick,
    async send({ id }, sheet) {
      const [, dish] = /\d {2}(\w+)/.exec(String.fromCharCode(...sheet))!;
      paper.push(`${id}: ${dish}`);
      return { ok: true };
    },
  });
  setActiveTicketPrinter(stack.printTicket);
  return stack;
}

/** Until the till has done all that it can. */
const rest = () => new Promise((resolve) => setTimeout(resolve, 5));

it('prints what was sent right before the till went dark, and prints it once', async () => {
  const killed = openTill();
  order('Pizza', 'kitchen');
  order('Spritz', 'bar');
  expect(doSubmitOrder(db, 'order')).toEqual({ sheets: 1, notice: null });
  killed.stop();
  await rest();
  expect(paper).toEqual([]);
  openTill();
  await rest();
  openTill();
  await rest();
  expect(paper.toSorted()).toEqual(['bar: Spritz', 'kitchen: Pizza']);
});

it('prints nothing of a gesture that came to nothing', async () => {
  openTill();
  order('Pizza', 'kitchen');
  const gesture = () => {
    doSubmitOrder(db, 'order');
    throw new Error('disk full');
  };
  expect(() => db.transaction(gesture)).toThrow('disk full');
  doSubmitOrder(db, 'order');
  await rest();
  expect(paper).toEqual(['kitchen: Pizza']);
});

it('prints what a handheld sends whose clock is hours slow', async () => {
  openTill();
  order('Pizza', 'kitchen');
  const forwarded = { commandId: 'c', occurredAt: '2026-03-01T09:00:00.000Z', actorUserId: 'luca', variables: {} };
  const said = doSubmitOrder(db, 'order', undefined, { ...forwarded, forwardingTerminalId: 'till' });
  expect(said).toEqual({ sheets: 1, notice: null });
  await rest();
  expect(paper).toEqual(['kitchen: Pizza']);
});

it('keeps its sheets until it knows its printers', async () => {
  clearSetting(db, SETTING_KEYS.routingSyncedAt);
  const { ledger, queue } = openTill();
  order('Pizza', 'kitchen');
  expect(doSubmitOrder(db, 'order').notice).toBeNull();
  await queue.enqueue(ledger.queued()[0]!);
  expect(ledger.counts()).toMatchObject({ queued: 1 });
  learnRoutes();
  await queue.enqueue(ledger.queued()[0]!);
  await rest();
  expect(paper).toEqual(['kitchen: Pizza']);
});
