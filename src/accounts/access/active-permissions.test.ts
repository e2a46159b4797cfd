import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { writeAccountPermissions } from '../../store/identity/linked-accounts';
import { readAccountPermissions } from '../../store/permissions/account-permissions';
import { readPermissions, writeActivePermissions } from '../../store/permissions/active-permissions';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { applyActivePermissions, handOverPermissions, refreshActivePermissions } from './active-permissions';
import { startStaffedTill } from './linked-staff-fixture';

const [PORTO, BOCCADASSE] = [asLocationId('porto'), asLocationId('boccadasse')];
const [marta, luca] = [asUserId('marta'), asUserId('luca')];

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  till = await startStaffedTill();
  vi.spyOn(log, 'info').mockReturnValue();
  await Promise.all([till.link('marta'), till.link('luca')]);
});
afterAll(() => till.world.stop());

let redraws: number;
beforeEach(() => {
  till.db.exec('DELETE FROM catalog_entity; DELETE FROM till_account_permission');
  redraws = 0;
  return till.db.tables.follow(() => redraws++);
});

const now = (locationId = PORTO) => readPermissions(till.db, locationId);
const stored = (userId = marta, locationId = PORTO) => readAccountPermissions(till.db, locationId, userId);

describe('a change of account', () => {
  it('takes the rights of the one before away everywhere, and gives them back', () => {
    writeActivePermissions(till.db, PORTO, ['order.discount', 'order.write'], '');
    writeActivePermissions(till.db, BOCCADASSE, ['order.cancel'], '');
    writeAccountPermissions(till.db, luca, BOCCADASSE, ['order.read']);
    handOverPermissions(till.db, luca, marta);
    expect([now(), now(BOCCADASSE)]).toEqual([[], ['order.read']]);
    handOverPermissions(till.db, marta, luca);
    expect([now(), now(BOCCADASSE)]).toEqual([['order.discount', 'order.write'], ['order.cancel']]);
  });

  it('locks nobody out of a location where they were never seen', () => {
    applyActivePermissions(till.db, luca, PORTO, marta);
    expect(stored()).toBeNull();
  });
});

describe('the cloud', () => {
  it('is believed when it has changed somebody’s rights', async () => {
    till.accounts.setActive(marta);
    expect(await refreshActivePermissions(till.db, PORTO)).toBe(true);
    expect(now()).toContain('order.discount');
    expect(stored(luca)).toBeNull();
    expect(till.accounts.getSnapshot().active).toMatchObject({ displayName: 'Marta Parodi', roleName: 'Responsabile' });
    const before = redraws;
    expect(await refreshActivePermissions(till.db, PORTO)).toBe(false);
    expect(redraws).toBe(before);
  });

  it('locks the till of somebody who has no business there', async () => {
    till.accounts.setActive(luca);
    writeActivePermissions(till.db, BOCCADASSE, ['order.write'], '');
    expect(await refreshActivePermissions(till.db, BOCCADASSE)).toBe(true);
    expect(now(BOCCADASSE)).toEqual([]);
    expect(till.accounts.getSnapshot().locked).toBe(true);
  });

  it('changes nothing when it can’t be asked, or when somebody else has taken over', async () => {
    till.accounts.setActive(marta);
    writeActivePermissions(till.db, PORTO, ['order.write'], '');
    till.world.faults.next({ kind: 'cut' });
    expect(await refreshActivePermissions(till.db, PORTO)).toBe(false);
    const late = refreshActivePermissions(till.db, PORTO);
    till.accounts.setActive(luca);
    expect(await late).toBe(false);
    expect(now()).toEqual(['order.write']);
  });
});
