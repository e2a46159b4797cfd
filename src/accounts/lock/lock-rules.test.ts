import { expect, it } from 'vitest';
import { asUserId } from '../../store/permissions/ids';
import { lockOffersExit, mayGiveUp } from '../exit/exit-rules';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { accountLine, selectedAccount, wayIn } from './lock-rules';

const account = (name: string, change: Partial<TillAccount> = {}): TillAccount => ({
  userId: asUserId(name),
  email: `${name}@levante.test`,
  displayName: name,
  protection: 'pin',
  failedPins: 0,
  passwordForced: false,
  roleName: 'waiter',
  addedAt: '',
  hasSession: true,
  pinLength: 4,
  ...change,
});

const [marta, luca, sara] = [account('marta'), account('luca'), account('sara')];
const everybody = () => true;
const only =
  (...welcome: TillAccount[]) =>
  (userId: string) =>
    welcome.some((one) => one.userId === userId);

it.each([
  ['whoever was tapped', 'luca', 'marta', everybody, luca],
  ['whoever is at work', null, 'sara', everybody, sara],
  ['somebody else when whoever is at work may not work here', null, 'marta', only(luca, sara), luca],
  ['nobody where nobody may work', 'luca', 'marta', only(), null],
])('asks %s', (_, chosen, active, hasAccess, asked) => {
  expect(selectedAccount([marta, luca, sara], chosen, active, hasAccess)).toBe(asked);
});

it.each([
  [{}, 'Cameriere · PIN', 'pin'],
  [{ protection: 'password', passwordForced: true }, 'Password obbligatoria', 'password'],
  [{ protection: 'none', roleName: 'Sommelier' }, 'Sommelier · nessuna protezione', 'tap'],
  [{ protection: 'none', roleName: null, hasSession: false }, 'nessuna protezione', 'signIn'],
] as const)('lists an account with %o as "%s" and lets it in by %s', (change, line, by) => {
  const one = account('luca', change);
  expect([accountLine(one, everybody), wayIn(one).by]).toEqual([line, by]);
});

it.each([
  ['one PIN that still opens it', [marta, account('luca', { hasSession: false })], everybody, false],
  ['nobody linked', [], everybody, false],
  [
    'nobody who gets in',
    [marta, account('luca', { hasSession: false }), account('sara', { passwordForced: true })],
    only(luca, sara),
    true,
  ],
])('with %s the way out of a locked till is open: %s', (_, accounts, hasAccess, offered) => {
  expect(lockOffersExit(accounts, hasAccess)).toBe(offered);
});

it('leaves what only a locked till knows to whoever may remove others, or to the only one there', () => {
  const mayRemove = only(marta);
  expect(mayGiveUp([marta, luca], mayRemove)).toEqual([marta]);
  expect(mayGiveUp([luca, sara], mayRemove)).toEqual([]);
  expect(mayGiveUp([luca], mayRemove)).toEqual([luca]);
});
