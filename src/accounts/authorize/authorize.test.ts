import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { writeAccountPermissions } from '../../store/identity/linked-accounts';
import { writeActivePermissions } from '../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { writeKnownPermissionKeys } from '../../store/permissions/till-gate';
import { startStaffedTill } from '../access/linked-staff-fixture';
import { accountCan } from './account-can';
import { activeCanSign, authorize, hostRequests } from './authorize';
import { protectedGesture } from './gestures';
import { approvalOf } from './protected-changes';

const PORTO = asLocationId('porto');
const [marta, luca] = [asUserId('marta'), asUserId('luca')];

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  till = await startStaffedTill();
  await Promise.all([till.link('marta'), till.link('luca')]);
  till.accounts.setActive(luca);
});
afterAll(() => till.world.stop());
beforeEach(() => till.db.exec('DELETE FROM catalog_entity; DELETE FROM till_account_permission'));

describe('a protected gesture', () => {
  it('doesn’t happen on a till that can’t ask anybody yet', async () => {
    vi.spyOn(log, 'warn').mockReturnValue();
    expect(await authorize({ gesture: 'discount', locationId: PORTO })).toBeNull();
    expect(log.warn).toHaveBeenCalledOnce();
  });

  it('is signed by whoever is at work when they may, also while another one waits', async () => {
    hostRequests(till.db, PORTO);
    writeAccountPermissions(till.db, luca, PORTO, ['order.write']);
    const waiting = authorize({ gesture: 'discount' });
    expect(await authorize({ gesture: 'moveOrder' })).toBe(luca);
    expect(await Promise.race([waiting, 'waits'])).toBe('waits');

    void authorize({ gesture: 'cancel', locationId: 'boccadasse' });
    expect(await waiting).toBeNull();
  });
});

it.each([
  ['removeFired', ['Polpo'], 'togliere «Polpo», già inviato'],
  ['removeFired', ['Polpo', 'Pizza', 'Vino'], 'togliere 3 righe già inviate'],
  ['priceChange', ['Polpo'], 'cambiare il prezzo di «Polpo»'],
  ['priceChange', ['Polpo', 'Pizza', 'Vino'], 'cambiare il prezzo di 3 righe'],
] as const)('tells whoever approves %s of %j what they approve', (gesture, names, question) => {
  const request = approvalOf(
    gesture,
    names.map((name) => ({ name })),
  )!;
  expect(protectedGesture(gesture).question(request.subject)).toBe(question);
});

describe('who may do what', () => {
  it('is in each account’s own list; only whoever is at work has the till’s as well', () => {
    writeActivePermissions(till.db, PORTO, ['order.discount'], '');
    expect([accountCan(till.db, luca, PORTO, 'order.discount'), activeCanSign(till.db, 'discount', PORTO)]).toEqual([
      true,
      true,
    ]);
    expect(accountCan(till.db, marta, PORTO, 'order.discount')).toBe(false);
    writeAccountPermissions(till.db, marta, PORTO, ['order.discount']);
    writeAccountPermissions(till.db, luca, PORTO, []);
    expect(accountCan(till.db, marta, PORTO, 'order.discount')).toBe(true);
    expect(accountCan(till.db, luca, PORTO, 'order.discount')).toBe(false);
  });

  it('is asked by the permission’s own name once the cloud knows it', () => {
    writeAccountPermissions(till.db, luca, PORTO, ['device.write']);
    expect(activeCanSign(till.db, 'changeTill', PORTO)).toBe(true);
    writeKnownPermissionKeys(till.db, ['till.change']);
    expect(activeCanSign(till.db, 'changeTill', PORTO)).toBe(false);
  });
});
