import { expect, test } from 'vitest';
import { isAllowedOrigin, isAppModeSearch, parseWebViewMessage, webPanelUrl, withAppMode } from './web-panel';

test('an address gets the app’s mode once, and keeps the rest of its query', () => {
  expect(withAppMode('https://ufficio.test/beni?mode=web&id=7&mode=x')).toBe('https://ufficio.test/beni?mode=app&id=7');
  expect(withAppMode('https://ufficio.test/beni')).toBe('https://ufficio.test/beni?mode=app');
  expect(() => withAppMode('/beni')).toThrow();
});

test.each([
  ['?mode=app', true],
  ['id=7&mode=app', true],
  ['?mode=App', false],
  ['?mode=web&mode=app', false],
])('a page at %s is in the app: %s', (search, inApp) => {
  expect(isAppModeSearch(search)).toBe(inApp);
});

const OWN_PATH = { type: 'saved', path: '/beni/7?tab=2' };

test.each([
  [OWN_PATH, OWN_PATH],
  [{ type: 'close', path: 7 }, { type: 'close' }],
  [{ type: 'CLOSE' }, null],
  [{ type: 'tokenExpired' }, null],
  [{ type: 'saved', path: 'beni' }, null],
  [{ type: 'saved', path: '//altrove.test' }, null],
  [{ type: 'saved', path: '/\\altrove.test' }, null],
  [{ type: 'saved', path: '/\t/altrove.test' }, null],
  [null, null],
  [[], null],
])('the page’s message %j is read as %j', (message, read) => {
  expect(parseWebViewMessage(JSON.stringify(message))).toEqual(read);
});

test('a message that is no JSON says nothing', () => {
  expect(parseWebViewMessage('close')).toBeNull();
});

const OFFICE = 'https://admin.casa.test';

test.each(['/beni/7?tab=2', '/beni?mode=web'])('the page %s of the back office is shown as in the app', (path) => {
  const url = new URL(webPanelUrl(OFFICE, path));
  expect([url.origin, url.searchParams.getAll('mode')]).toEqual([OFFICE, ['app']]);
});

test.each(['beni', '//altrove.test/beni', '/\\altrove.test', '/\n/altrove.test', 'https://altrove.test', ''])(
  'no page of the back office is at %j',
  (path) => expect(() => webPanelUrl(OFFICE, path)).toThrow(),
);

test.each([
  ['https://admin.casa.test/beni', true],
  ['https://ADMIN.casa.test:443', true],
  ['http://admin.casa.test/', false],
  ['https://admin.casa.test:8443/', false],
  ['https://marta@admin.casa.test/', false],
  ['https://admin.casa.test@altrove.test/', false],
  ['https://admin.casa.test.altrove.test/', false],
  ['about:blank', false],
])('%s is the back office: %s', (url, isOffice) => {
  expect(isAllowedOrigin(url, OFFICE)).toBe(isOffice);
});
