/*
 * Lays the named screenshots side by side in one page and saves them as a single PNG; the first
 * argument names the result, the others its inputs.
 */
import { chromium } from 'playwright-core';
import { readFileSync } from 'node:fs';
const [out, ...names] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
const page = await browser.newPage({ viewport: { width: 1800, height: 500 } });
await page.setContent(
  `<body style="margin:0;display:flex;gap:6px;background:#888;align-items:flex-start">${names.map((n) => `<img style="max-height:900px" src="data:image/png;base64,${readFileSync(`/tmp/menu/shots/${n}.png`, 'base64')}">`).join('')}</body>`,
);
const size = await page.evaluate(() => ({ width: document.body.scrollWidth, height: document.body.scrollHeight }));
// Without this resize the shot would stop at 1800 by 500.
await page.setViewportSize(size);
await page.screenshot({ path: `/tmp/menu/shots/${out}.png` });
await browser.close();
