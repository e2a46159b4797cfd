import type { OtaClient } from './ota-client';

const ANSWER_TIMEOUT_MS = 20_000;

async function get(url: string): Promise<string> {
  const response = await fetch(url, { cache: 'no-cache', signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS) });
  if (!response.ok) throw new Error(`${url}: HTTP ${response.status}`);
  return response.text();
}

const readPage = async () => new DOMParser().parseFromString(await get('/'), 'text/html');

/** A script carries its content's hash in its name. */
const scriptsOf = (page: Document) => Array.from(page.scripts, ({ src }) => src).filter(Boolean);

/** Extensions of the browser may have added some of their own. */
const running = new Set(scriptsOf(document));

const isMandatory = (page: Document) =>
  page.querySelector('meta[name="update"]')?.getAttribute('content') === 'mandatory';

/** A page is new when its server hands out other scripts. `<meta name="update" content="mandatory">` makes it mandatory. */
export const otaClient: OtaClient = {
  async checkForUpdate() {
    const page = await readPage();
    return scriptsOf(page).every((script) => running.has(script)) ? null : { mandatory: isMandatory(page) };
  },
  async fetchUpdate() {
    const page = await readPage();
    await Promise.all(scriptsOf(page).map(get));
    return { mandatory: isMandatory(page) };
  },
  async reload() {
    // A browser shows an empty window in place of a page that doesn't come.
    await readPage();
    window.location.reload();
  },
};
