import { beforeEach, expect, it, vi } from 'vitest';
import type { Fault } from '../../../../dev/cloud/faults';
import { PosJoinTablesDocument, PosSetTableStatusDocument } from '../../../api/operations/orders/floor';
import { CreateOrderDocument } from '../../../api/operations/orders/orders';
import { log } from '../../../platform/log';
import { syncFloorTables } from '../../../store/catalogue/syncs/sync-floor-tables';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { openTillWithCloud, type TillWithCloud } from '../../../sync/send/till-fixture';
import { FloorPage } from '../floor-page';
import { rejoinReason } from './block-texts';

const locationId = 'porto';
const table = (name: string) => `porto-tavolo-${name}`;
const SEVEN_EIGHT = { locationId, childIds: [table('7'), table('8')], name: '7+8' };
const joinOf = (...names: string[]) => ({ kind: 'join', childIds: names.map(table), name: names.join('+') }) as const;

let till: TillWithCloud;
let page: FloorPage;
beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  till = openTillWithCloud();
  await syncFloorTables(till.sender, till.db, locationId);
  writeActivePermissions(till.db, locationId, ['order.write'], '');
  page = new FloorPage(till.db, { kick() {} }, locationId, () => {}, till.sender);
});

const state = () => page.state.get();
const names = () => state().floor.tables.map(({ name }) => name);

it('joins tables and takes them apart, and closes no question but the one that asked', async () => {
  await page.changeRoom(joinOf('7', '8'));
  const joined = state().floor.tables.find(({ name }) => name === '7+8')!;
  expect(names()).not.toContain('7');

  page.holdTable(joined.id);
  const undone = page.changeRoom({ kind: 'undo', tableId: joined.id });
  expect(state()).toMatchObject({ busy: true, dialog: { kind: 'card' } });
  page.showCounter();
  await undone;
  expect(names()).toContain('7');
  expect(state()).toMatchObject({ busy: false, failure: null, dialog: { kind: 'counter' } });
});

/** What isn't answered is asked once more. */
const twice = (fault: Fault) => [1, 2].forEach(() => till.faults.next(fault, 'PosJoinTables'));

it.each([
  ['by a rule of the room', () => seatThere('8'), /^Uno dei tavoli ha un conto aperto/],
  ['with a table that is gone', () => leaveRoom('8'), /^Il tavolo non è più disponibile/],
  ['for lack of a line', () => twice({ kind: 'cut' }), /^Nessuna risposta dal server/],
  ['for another reason', () => till.faults.next({ kind: 'refused', code: 'X' }), /^Il server non ha accettato/],
  ['and not read again', () => till.faults.next({ kind: 'cut' }, 'PosFloorTables'), /^Fatto, ma la sala/],
])('says why a room stays as it was: %s', async (_reason, happens, text) => {
  happens();
  await page.changeRoom(joinOf('7', '8'));
  expect(state().failure).toMatch(text);
  expect(names()).toContain('7');
});

it.each([
  ['whose answer was lost', () => twice({ kind: 'lost' })],
  [
    'that a colleague was quicker to make',
    () => void till.sender.execute(PosJoinTablesDocument, { input: SEVEN_EIGHT }),
  ],
])('learns of a change %s, before guests sit down at a table that is gone', async (_which, happens) => {
  const leave = page.comeToFront();
  happens();
  await page.changeRoom(joinOf('7', '8'));
  await vi.waitFor(() => expect(names()).toContain('7+8'));
  leave();
});

const seatThere = (name: string) =>
  void till.sender.execute(CreateOrderDocument, {
    input: { id: 'theirs', locationId, tableId: table(name), channel: 'dine_in', people: 2 },
  });
const leaveRoom = (name: string) =>
  void till.sender.execute(PosSetTableStatusDocument, { input: { id: table(name), locationId, status: 'inactive' } });

it('seats nobody at a table that a colleague has just joined with another', async () => {
  await till.sender.execute(PosJoinTablesDocument, {
    input: { locationId, childIds: [table('7'), table('8')], name: 'x' },
  });
  await syncFloorTables(till.sender, till.db, locationId);
  page.seat(table('7'), 2);
  expect(state().failure).toMatch(/^Il tavolo non è più disponibile/);
  expect(names()).toContain('x');
});

it('names the parts whose bills are in the way', () => {
  const reason = (...busyPartNames: string[]) =>
    rejoinReason({ enabled: false, block: 'part_busy', busyPartNames }, false);
  expect(reason('A')).toMatch(/chiudi prima il conto di A\.$/);
  expect(reason('A', 'B', 'C')).toMatch(/chiudi prima i conti di A, B e C\.$/);
});
