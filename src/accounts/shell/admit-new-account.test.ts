import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { Fault } from '../../../dev/cloud/faults';
import { log } from '../../platform/log';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { asLocationId } from '../../store/permissions/ids';
import { startStaffedTill } from '../access/linked-staff-fixture';
import { loginErrorMessage } from '../login/login-error-message';
import { admitNewAccount } from './admit-new-account';

const [PORTO, BOCCADASSE] = [asLocationId('porto'), asLocationId('boccadasse')];

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => void (till = await startStaffedTill()));
afterAll(() => till.world.stop());
beforeEach(() => {
  vi.spyOn(log, 'info').mockReturnValue();
  till.db.exec('DELETE FROM till_account_permission');
});

const admit = async (name: string, locationId = PORTO as typeof PORTO | null, fault?: Fault) => {
  till.accounts.forgetAll();
  const account = await till.link(name);
  if (fault) till.world.faults.next(fault, 'PosTillAccount');
  const refusal = await admitNewAccount(till.db, locationId, account).then(() => null, loginErrorMessage);
  const isLinked = till.accounts.getSnapshot().accounts.length === 1;
  return { refusal, isLinked, stored: locationId && readAccountPermissions(till.db, locationId, account.userId) };
};
const REFUSED = {
  refusal: 'Il tuo ruolo non può aggiungere il tuo account a questa cassa: chiedi all’admin.',
  isLinked: false,
  stored: null,
};

it('lets somebody in by their own right', async () => {
  expect(await admit('marta')).toMatchObject({ isLinked: true, stored: expect.arrayContaining(['order.discount']) });
  expect(await admit('sara')).toEqual(REFUSED);
  expect(await admit('sara', null)).toEqual(REFUSED);
});

it('links somebody of another location, who may do nothing here', async () => {
  expect(await admit('luca', BOCCADASSE)).toEqual({ refusal: null, isLinked: true, stored: [] });
});

it.each<[Fault, boolean]>([
  [{ kind: 'refused', code: 'PERMISSION_DENIED' }, false],
  [{ kind: 'status', status: 401 }, false],
  [{ kind: 'status', status: 403 }, false],
  [{ kind: 'status', status: 503 }, true],
  [{ kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }, true],
  [{ kind: 'cut' }, true],
])('after %o keeps the account: %s', async (fault, stays) => {
  expect(await admit('marta', PORTO, fault)).toEqual(stays ? { refusal: null, isLinked: true, stored: null } : REFUSED);
});
