import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { createTag } from '../../devices/nfc/nfc-field';
import { installedBrowser } from '../../web/browser';
import { filmOfCode } from '../customers/film-of-code';
import { startPieces } from '../start-pieces';
import { inFrontOf } from './in-front';

const pieces = startPieces();
let page: Page;
afterEach(() => page.context().close());

const PHONE = { width: 390, height: 800 };
const shown = { visible: true };
const { button, field, text } = inFrontOf(() => page);
const asset = (id: string) => pieces.world.cloud.state.assets.get(id)!;
const publicUrl = (code: string) => `https://${new URL(pieces.world.url).host}/r/${code}`;
/** Under the phone that `open` opens. */
const tags = () => pieces.world.lan.device('').tags;

/** With the door, behind which the tags lie. */
const open = (query: string) => pieces.open(`works?${query}${new URL(pieces.world.tillAddress).hash}`, PHONE);

async function type(code: string): Promise<void> {
  await button('Scrivi').click();
  await field('Codice del bene').fill(code);
  await button('Usa').click();
}

it('takes down that a machine is at the customer beside whom its label was read', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'film-'));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const film = join(folder, 'code.y4m');
  await writeFile(film, await filmOfCode(publicUrl('caf004')));
  const camera = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'];
  const args = [...camera, `--use-file-for-fake-video-capture=${film}`];
  const browser = await chromium.launch({ ...installedBrowser(), args });
  onTestFinished(() => browser.close());
  const geolocation = pieces.world.cloud.state.addresses.get('circolo-nautico-1')!.position!;
  page = await browser.newPage({ viewport: PHONE, geolocation, permissions: ['geolocation'] });
  await page.goto(`${pieces.world.url}/works?page=AssetScan&mode=census`);
  await text(/^Il cliente più vicino: Circolo Nautico/).waitFor();
  await button('Salva').click();
  await text('CAF-004 salvato').waitFor();
  await expect.poll(() => asset('caf-004').placement).toMatchObject({ customerId: 'circolo-nautico' });
  expect(asset('caf-004').lastScan).toMatchObject({ method: 'QR' });
});

it('opens no other asset under the one that somebody is looking at', async () => {
  page = await open('page=AssetScan&mode=lookup');
  await type('FRI-004');
  await text('Dove si trova').waitFor();
  tags().hold(createTag({ url: publicUrl('spi001') }));
  await page.waitForTimeout(1500);
  expect(await text('FRI-004').isVisible()).toBe(true);
  const goBack = () => page.getByRole('button', { name: 'Indietro', exact: true }).filter(shown).first().click();
  await goBack();
  await text('SPI-001').waitFor();
  tags().takeAway();
  await goBack();

  // Nor one that was still looked for when somebody typed another code, or closed the scanner.
  pieces.world.cloud.state.assets.put({ ...asset('caf-003'), id: 'caf-005', code: 'CAF-005' });
  const lookForLong = async () => {
    pieces.world.faults.next({ kind: 'late', ms: 1500 }, 'PosAssetByCode');
    await type('CAF-005');
  };
  await lookForLong();
  await button('Scrivi').click();
  await field('Codice del bene').fill('FRI-004');
  await page.waitForTimeout(2500);
  await button('Usa').click();
  await text('FRI-004').waitFor();
  await goBack();
  await lookForLong();
  await button('Chiudi').click();
  await text('Calendario').waitFor();
  await page.waitForTimeout(2500);
  expect(await text('Dove si trova').isVisible()).toBe(false);
});

it('writes each address on a tag of its own, and locks none once nobody wants it', async () => {
  page = await open('page=NfcTags&as=nadia');
  await button('Blocca').click();
  await button('Blocca').click();
  await text(/^Tag 1 di/).waitFor();
  await page.getByRole('checkbox', { name: 'Blocca il tag' }).click();
  const [first, second] = [createTag(), createTag()];
  tags().hold(first);
  await text(/^Tag 2 di/).waitFor();
  // The phone stays on the tag.
  await page.waitForTimeout(2500);
  expect(first).toMatchObject({ url: publicUrl('spi001'), isWritable: true });
  expect(asset('spi-001')).toMatchObject({ nfcLocked: false, nfcWrittenAt: expect.any(String) });

  pieces.world.faults.next({ kind: 'refused', code: 'INTERNAL_SERVER_ERROR' }, 'PosMarkAssetNfcWritten');
  tags().hold(second);
  await button('Segna di nuovo').click();
  await expect.poll(() => asset('spi-002').nfcWrittenAt).not.toBeNull();
  await text(/^Tag 3 di/).waitFor();
  expect(second.url).toBe(publicUrl('spi002'));
});
