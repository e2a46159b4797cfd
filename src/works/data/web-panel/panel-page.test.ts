import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { PanelPage, type PanelOptions } from './panel-page';
import { cookieStorageFor, sessionInjection } from './panel-session';
import { subscribeWebPanelSaved } from './saved-pages';

const openLink = vi.hoisted(() => vi.fn(async (_url: string) => {}));
vi.mock('../../../platform/open-link', () => ({ openLink }));

const OFFICE = 'https://admin.casa.test';
const TOKEN = 'aaa.b-b.c_c';
const say = (type: string, path = '/beni/7') => JSON.stringify({ type, path });

let close: ReturnType<typeof vi.fn<() => void>>;
const openPage = (options: Partial<PanelOptions> = {}) =>
  new PanelPage({
    base: OFFICE,
    path: '/beni/7',
    scriptOrigin: () => OFFICE,
    getIdToken: async () => TOKEN,
    close,
    ...options,
  });
const nameOf = (page: PanelPage) => page.shown.get().name;

beforeEach(() => {
  close = vi.fn();
  openLink.mockClear();
});
afterEach(() => void vi.restoreAllMocks());

it.each<[string, Partial<PanelOptions>, string]>([
  ['a signed-in user', {}, 'ready'],
  ['nobody', { getIdToken: async () => null }, 'noSession'],
  ['a token with a script in it', { getIdToken: async () => `a.b.c";alert(1)//` }, 'noSession'],
  ['a session that can’t be read', { getIdToken: () => Promise.reject(new Error('no network')) }, 'noSession'],
  ['a path to another site', { path: '//altrove.test' }, 'unavailable'],
  ['a device without web view', { scriptOrigin: null }, 'unavailable'],
])('for %s the page is %j', async (_who, options, name) => {
  const page = openPage(options);
  await page.load();
  expect(nameOf(page)).toBe(name);
});

it('renews the session twice between two saves, and listens to the back office alone', async () => {
  const page = openPage();
  await page.load();
  for (const name of ['ready', 'ready', 'expired']) {
    page.hear(say('tokenExpired'), OFFICE);
    await vi.waitFor(() => expect(nameOf(page)).not.toBe('loading'));
    expect(nameOf(page)).toBe(name);
  }
  await page.load();
  const saved: string[] = [];
  const stop = subscribeWebPanelSaved((path) => saved.push(path));
  page.hear(say('saved'), 'https://altrove.test');
  page.hear(say('saved', '//altrove.test'), OFFICE);
  expect([close.mock.calls.length, saved]).toEqual([0, []]);
  page.hear(say('saved'), OFFICE);
  expect([close.mock.calls.length, saved]).toEqual([1, ['/beni/7']]);
  page.hear(say('tokenExpired'), OFFICE);
  expect(nameOf(page)).toBe('loading');
  stop();
});

it('drops a session that arrives after the page was closed', async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  const page = openPage({ getIdToken: () => promise });
  const loading = page.load();
  page.stop();
  resolve(TOKEN);
  await loading;
  expect(nameOf(page)).toBe('loading');
});

it.each([
  [`${OFFICE}/beni/8`, true, true, false],
  ['https://altrove.test/', true, false, true],
  ['https://altrove.test/', false, true, false],
  ['tel:010555', true, false, true],
  ['intent://altrove', true, false, false],
  ['file:///data', false, false, false],
])('%s in the main frame (%s) loads here: %s, in another app: %s', (url, isMainFrame, loads, leaves) => {
  expect(openPage().shouldLoad(url, isMainFrame)).toBe(loads);
  expect(openLink.mock.calls).toEqual(leaves ? [[url]] : []);
});

it('says when no other app takes a link', async () => {
  const warn = vi.spyOn(log, 'warn').mockReturnValue();
  openLink.mockRejectedValueOnce(new Error('no app'));
  openPage().shouldLoad('mailto:ufficio@casa.test', true);
  await vi.waitFor(() => expect(warn).toHaveBeenCalledOnce());
});

/** The cookies that a page of that origin sets when it runs the script. */
function run(script: string, origin: string): string[] {
  const cookies: string[] = [];
  const document = {
    set cookie(text: string) {
      cookies.push(text);
    },
  };
  new Function('window', 'document', script)({ location: { origin } }, document);
  return cookies;
}

it.each([
  [OFFICE, `casa_test.auth.idToken=${TOKEN}; path=/; max-age=3600; SameSite=Lax; Secure; domain=.casa.test`],
  ['https://Admin.localhost', `local.auth.idToken=${TOKEN}; path=/; max-age=3600; SameSite=Lax; Secure`],
  ['http://ufficio.casa.test:82', `local.auth.idToken=${TOKEN}; path=/; max-age=3600; SameSite=Lax`],
])('signs in the pages of %s, and out again when they are closed', (base, cookie) => {
  const place = { ...cookieStorageFor(base), origin: base, secure: base.startsWith('https') };
  const { opening, closing } = sessionInjection({ idToken: TOKEN }, place)!;
  expect(run(opening, base)).toEqual([cookie]);
  expect(run(closing, base)).toEqual([cookie.replace(TOKEN, '').replace('3600', '0')]);
  expect(run(opening, 'https://altrove.test')).toEqual([]);
});
