import { beforeEach, describe, expect, it } from 'vitest';
import { replaceCatalog } from '../catalogue/catalogue-store';
import { openTillDb } from '../db/open-till';
import type { LocalDb } from '../local-db';
import { SETTING_KEYS } from '../settings/setting-keys';
import { readSetting, writeSetting } from '../settings/settings';
import { writeSessionIdentity } from '../settings/session-identity';
import { readMenuInForce } from './menu-in-force';
import { terminalInUseOf } from './terminal-holder';
import {
  channelBlockedReason,
  menuChannelsSummary,
  orderChannelBlockedReason,
  readSessionMenus,
} from './session-menus';
import { readTillIdentity } from './till-identity';
import { deviceWasTill, saveSession } from './till-session';

let db: LocalDb;
beforeEach(() => {
  db = openTillDb(':memory:');
});

const TILL = { locationId: 'porto', terminalId: 'c1', menuId: 'sera' };

it('forgets what it knew of a till when the device becomes another one', () => {
  const { routingSyncedAt, motherLanAddress, terminalClaimLost } = SETTING_KEYS;
  const facts = () => [routingSyncedAt, motherLanAddress, terminalClaimLost].map((key) => readSetting(db, key));
  const learn = () =>
    [routingSyncedAt, motherLanAddress, terminalClaimLost].forEach((key) => writeSetting(db, key, '1'));
  saveSession(db, TILL);
  learn();
  saveSession(db, { ...TILL, menuId: 'pranzo', handheld: true });
  expect(facts()).toEqual(['1', '1', '1']);
  saveSession(db, { ...TILL, terminalId: 'c2' });
  expect(facts()).toEqual([null, null, null]);
  learn();
  saveSession(db, { ...TILL, terminalId: 'c2', locationId: 'boccadasse' });
  expect(facts()).toEqual([null, null, null]);
});

it('shows who it is, also before it is anybody', () => {
  const nobody = { locationId: null, handheld: false, operatorName: null };
  expect(readTillIdentity(db)).toEqual({ ...nobody, terminalName: 'Cassa', locationName: 'Sede', businessName: '' });
  expect(readMenuInForce(db)).toBeNull();
  expect(deviceWasTill(db)).toBe(false);

  writeSessionIdentity(db, {
    businessId: 'levante',
    businesses: [{ id: 'levante', name: 'Levante' }],
    locations: [{ id: 'porto', name: 'Porto Antico' }],
  });
  const menu = { id: 'sera', name: 'Cena', position: 1, slug: '' };
  replaceCatalog(db, 'menu@delivery', 'porto', [{ id: 'sera', payload: menu }], '');
  saveSession(db, { ...TILL, handheld: true });
  expect(readTillIdentity(db)).toMatchObject({
    handheld: true,
    terminalName: 'Cassa',
    locationName: 'Porto Antico',
    businessName: 'Levante',
  });
  expect(readMenuInForce(db)).toMatchObject({ id: 'sera', channels: ['delivery'] });
  expect(deviceWasTill(db)).toBe(true);
});

describe('the menus of a till', () => {
  it('lists each once, with the channels that sell it', () => {
    const menu = (id: string, position: number) => ({ id, payload: { id, name: id, position, slug: '' } });
    replaceCatalog(db, 'menu', 'porto', [menu('b', 1), menu('pranzo', 2)], '');
    replaceCatalog(db, 'menu@takeaway', 'porto', [menu('a', 1)], '');
    replaceCatalog(db, 'menu@delivery', 'porto', [menu('pranzo', 2)], '');
    const menus = readSessionMenus(db, 'porto').map((option) => `${option.id}: ${menuChannelsSummary(option)}`);
    expect(menus).toEqual(['a: Solo asporto', 'b: Solo sala', 'pranzo: Sala · Domicilio']);
  });

  it('say why an order cannot be taken', () => {
    const lunch = { name: 'Pranzo', channels: ['dine_in' as const] };
    expect(channelBlockedReason(lunch, 'dine_in')).toBeNull();
    expect(orderChannelBlockedReason(lunch, 'takeaway')).toBe(
      '«Pranzo» non è in vendita su asporto. Per aprirlo, cambia menu dalla scelta della cassa.',
    );
    expect(channelBlockedReason(null, 'delivery')).toBe('Nessun menu scelto: riapri la scelta della cassa');
    expect(orderChannelBlockedReason(null, 'work')).toBeNull();
  });
});

it.each([
  [
    { rule: 'terminal_in_use', deviceLabel: '   ', fiscalHub: 'true' },
    { deviceLabel: null, fiscalHub: false },
  ],
  [
    { rule: 'terminal_in_use', deviceLabel: ' Sunmi T2 ', deviceClaimedAt: '2026', lastUsedAt: 3, fiscalHub: true },
    { deviceLabel: 'Sunmi T2', claimedAt: '2026', lastUsedAt: null, fiscalHub: true },
  ],
  [{ rule: 'forbidden', deviceLabel: 'Sunmi T2' }, null],
  [undefined, null],
])('reads from the refusal %j who holds the till', (extensions, holder) => {
  const read = terminalInUseOf(Object.assign(new Error('refused'), { extensions }));
  if (holder) expect(read).toMatchObject(holder);
  else expect(read).toBeNull();
});
