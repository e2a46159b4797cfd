import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../../accounts/access/linked-staff-fixture';
import { writeAccountPermissions } from '../../../store/identity/linked-accounts';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../../store/permissions/ids';
import { catalogEditCapabilities } from '../access/edit-capabilities';
import { catalogEditSigner } from '../access/edit-signer';
import type { CatalogEditTarget } from '../access/edit-target';
import { MenuEditSession } from './menu-edit-session';
import { startMenuEdit } from './start-menu-edit';

const manager = vi.hoisted(() => ({ says: (): Promise<string | null> => Promise.resolve(null) }));
vi.mock('../../../accounts/authorize/authorize', () => ({ authorize: () => manager.says() }));

const PORTO = asLocationId('porto');
const [marta, luca, elisa] = [asUserId('marta'), asUserId('luca'), asUserId('elisa')];
const TARGET = { kind: 'category-edit' } as CatalogEditTarget;

let till: Awaited<ReturnType<typeof startStaffedTill>>;
let session: MenuEditSession;
beforeAll(async () => {
  till = await startStaffedTill();
  for (const name of ['marta', 'luca', 'elisa']) await till.link(name);
  writeAccountPermissions(till.db, marta, PORTO, ['menu.quickEdit']);
});
afterAll(() => till.world.stop());
beforeEach(() => {
  till.accounts.setActive(luca);
  writeActivePermissions(till.db, PORTO, [], '');
  session = new MenuEditSession(async () => true);
  session.show();
});

const start = (online = true) => startMenuEdit({ db: till.db, locationId: PORTO, online, session }, TARGET);
const mayEdit = () => catalogEditCapabilities(till.db, PORTO).editCategory;

it('lets a waiter change the menu in a manager’s name until the waiter goes', async () => {
  manager.says = () => Promise.resolve(marta);
  await start();
  expect([session.state.get().target, catalogEditSigner(), mayEdit()]).toEqual([TARGET, marta, true]);
  till.accounts.setActive(elisa);
  expect(mayEdit()).toBe(false);
  till.accounts.setActive(luca);
  expect(mayEdit()).toBe(false);
});

it('an approval ends with the menu, and one that comes after it is nobody’s', async () => {
  const leave = session.show();
  manager.says = () => Promise.resolve(marta);
  await start();
  leave();
  expect([session.state.get().editing, mayEdit()]).toEqual([false, false]);
  await start();
  expect([session.state.get().editing, mayEdit()]).toEqual([false, false]);
});

it('opens no card that whoever may only write the menu can’t change', async () => {
  writeActivePermissions(till.db, PORTO, ['menu.write'], '');
  await start();
  expect(session.state.get()).toMatchObject({ editing: true, target: null });
});

it('doesn’t begin without the network', async () => {
  writeActivePermissions(till.db, PORTO, ['menu.quickEdit'], '');
  await start(false);
  expect(session.state.get()).toMatchObject({ editing: false, notice: { title: 'Modifica del menu' } });
});
