/*
 * Checks which user id and name the device signs with as accounts take turns, when the cloud
 * answers late or not at all and when the disk is full. Each change makes the account active and
 * then calls changeOperator, which first recalls what the device knows and then asks the cloud.
 * The steps build on each other: ids learnt in the earlier ones serve the later ones.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../accounts/access/linked-staff-fixture';
import { tillLinkedAccounts } from '../../accounts/access/till-catalog-deps';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import { syncLinkedAccounts } from '../../store/identity/linked-accounts';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { readOperatorName } from '../../store/settings/operator';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import { changeOperator, refreshOperatorName } from './operator';

const [marta, luca] = [asUserId('marta'), asUserId('luca')];
let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeAll(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  till = await startStaffedTill();
  await Promise.all([till.link('marta'), till.link('luca')]);
});
afterAll(() => till.world.stop());

const operator = () => [readSetting(till.db, SETTING_KEYS.operatorUserId), readOperatorName(till.db)];
/**
 * The account must be active first: changeOperator writes nothing for a user who isn't the one at
 * work.
 */
const takeOver = (userId: typeof marta) => {
  till.accounts.setActive(userId);
  return changeOperator(till.db, userId);
};

it('signs for whoever is at work, also without the cloud and when an answer comes late', async () => {
  till.accounts.setActive(marta);
  await refreshOperatorName(till.db);
  expect(operator()).toEqual(['marta', 'Marta Parodi']);

  // Marta's answer arrives after Luca has taken over. It was asked for under her account, so it is
  // dropped instead of overwriting his id and name.
  till.world.faults.next({ kind: 'late', ms: 100 }, 'Me');
  const late = refreshOperatorName(till.db);
  await takeOver(luca);
  await late;
  expect(operator()).toEqual(['luca', 'Luca Canepa']);

  // Her id was stored by the first refresh, so it is recalled without an answer from the cloud.
  till.world.faults.next({ kind: 'cut' }, 'Me');
  await takeOver(marta);
  expect(operator()).toEqual(['marta', 'Marta Parodi']);

  // The disk was full when Luca came.
  vi.spyOn(till.db, 'transaction').mockImplementationOnce(() => {
    throw new DiskError('database or disk is full');
  });
  // With the cloud cut too, Luca's id can come only from the recall, which has to be run again
  // after its first transaction failed.
  till.world.faults.next({ kind: 'cut' }, 'Me');
  await takeOver(luca);
  expect(operator()).toEqual(['luca', 'Luca Canepa']);
});

it('signs for somebody who was linked before, and takes over for the first time without the cloud', async () => {
  const sara = (await till.link('sara')).userId;
  await syncLinkedAccounts(till.db, asLocationId('porto'), 'levante', tillLinkedAccounts);
  // The cut hits her first request, so her id must already be on the device. If it weren't,
  // changeOperator would wait 30 seconds before asking again.
  till.world.faults.next({ kind: 'cut' }, 'Me');
  await takeOver(sara);
  expect(operator()[0]).toBe('sara');
});
