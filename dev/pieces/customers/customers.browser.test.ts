import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Browser, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { signToken } from '../../cloud/sign-in/jwt';
import { installedBrowser } from '../../web/browser';
import { startPieces } from '../start-pieces';
import { filmOfCode } from './film-of-code';

const COMPANY = {
  anag: {
    piva: '01784500991',
    cf: '01784500991',
    denom: 'Edilizia Levante Srl',
    domFisc: { ind: 'Via Canevari 22', cap: '16137', com: 'Genova', prov: 'GE', naz: 'IT' },
  },
  SDI: { cod: 'KRRH6B9' },
};

const pieces = startPieces();
let folder: string;
let browser: Browser;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'film-'));
  const film = join(folder, 'code.y4m');
  await writeFile(film, await filmOfCode(JSON.stringify(COMPANY)));
  const camera = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'];
  browser = await chromium.launch({
    ...installedBrowser(),
    args: [...camera, `--use-file-for-fake-video-capture=${film}`],
  });
});
afterAll(async () => {
  await browser?.close();
  await rm(folder, { recursive: true, force: true });
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

it("reads a company's code, and chooses the company once it is saved", async () => {
  const seconds = Math.floor(Date.now() / 1000);
  const token = signToken({ sub: 'marta', token_use: 'id', iat: seconds, exp: seconds + 3600 });
  const page = await browser.newPage({ viewport: { width: 390, height: 800 } });
  const outside: string[] = [];
  page.on('request', (request) => {
    const url = request.url();
    if (/^https?:/.test(url) && !url.startsWith(pieces.world.url)) outside.push(url);
  });
  await page.goto(`${pieces.world.url}/customers?token=${token}`);
  await button(page, 'Scansiona il QR del cliente').click();
  await page.getByText('Dati letti dal QR: controllali prima di salvare.').waitFor();
  expect(await page.getByLabel('Ragione sociale').inputValue()).toBe('Edilizia Levante Srl');
  await button(page, 'Salva e scegli').click();
  await page.getByText('IT01784500991 · Via Canevari 22, 16137 Genova · SDI KRRH6B9').waitFor();
  expect(outside).toEqual([]);
});
