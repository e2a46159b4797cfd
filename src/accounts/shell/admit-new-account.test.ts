import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { DEMO_PASSWORD } from '../../../dev/cloud/demo/staff';
import type { Fault } from '../../../dev/cloud/faults';
import { log } from '../../platform/log';
import { hasLocationAccess, readAccountPermissions } from '../../store/permissions/account-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { startStaffedTill } from '../access/linked-staff-fixture';
import { loginErrorMessage } from '../login/login-error-message';
import { signInToTill } from './admit-new-account';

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
  if (fault) till.world.faults.next(fault, 'PosTillAccount');
  const signIn = signInToTill(till.db, locationId, `${name}@levante.test`, DEMO_PASSWORD);
  const refusal = await signIn.then(() => null, loginErrorMessage);
  const [account] = till.accounts.getSnapshot().accounts;
  const stored = locationId && readAccountPermissions(till.db, locationId, asUserId(name));
  return { refusal, isLinked: account !== undefined, role: account?.roleName, stored };
};
const REFUSED = {
  refusal: 'Il tuo ruolo non può aggiungere il tuo account a questa cassa: chiedi all’admin.',
  isLinked: false,
  role: undefined,
  stored: null,
};

it('lets somebody in by their own right', async () => {
  expect(await admit('marta')).toMatchObject({
    role: 'Responsabile',
    stored: expect.arrayContaining(['order.discount']),
  });
  expect(await admit('sara')).toEqual(REFUSED);
  expect(await admit('sara', null)).toEqual(REFUSED);
});

it('links somebody of another location, who may do nothing here', async () => {
  expect(await admit('luca', BOCCADASSE)).toMatchObject({ refusal: null, isLinked: true, stored: [] });
});

it('asks again, as soon as it can, for somebody who had no access to the location', async () => {
  const { grants } = till.world.cloud.state;
  await admit('luca', BOCCADASSE);
  const signInAgain = async () => {
    await signInToTill(till.db, BOCCADASSE, 'luca@levante.test', DEMO_PASSWORD);
    return hasLocationAccess(till.db, BOCCADASSE, asUserId('luca'));
  };
  expect(await signInAgain()).toBe(false);
  grants.put({
    ...[...grants].find(({ userId }) => userId === 'luca')!,
    id: 'luca-boccadasse',
    locationId: BOCCADASSE,
  });
  till.world.faults.next({ kind: 'cut' }, 'PosTillAccount');
  expect(await signInAgain()).toBe(false);
  expect(await signInAgain()).toBe(true);
  grants.delete('luca-boccadasse');
});

it.each<[Fault, boolean]>([
  [{ kind: 'refused', code: 'PERMISSION_DENIED' }, false],
  [{ kind: 'status', status: 401 }, false],
  [{ kind: 'status', status: 403 }, false],
  [{ kind: 'status', status: 503 }, true],
  [{ kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }, true],
  [{ kind: 'cut' }, true],
])('after %o keeps the account: %s', async (fault, stays) => {
  const answer = stays ? { refusal: null, isLinked: true, role: null, stored: null } : REFUSED;
  expect(await admit('marta', PORTO, fault)).toEqual(answer);
});
