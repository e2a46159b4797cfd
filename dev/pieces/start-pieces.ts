import { chromium, type Browser, type Page } from 'playwright-core';
import { afterAll, beforeAll, inject, vi } from 'vitest';
import { installedBrowser } from '../web/browser';
import { startWorld, type World } from '../world';

/** For the tests of one file: the world with the pieces in it, and a browser that opens them. */
export function startPieces() {
  vi.setConfig({ testTimeout: 60_000, hookTimeout: 120_000 });
  const pieces = {
    world: undefined as unknown as World,
    browser: undefined as unknown as Browser,
    async open(address: string, { width = 1280, height = 800, hasTouch = false } = {}): Promise<Page> {
      const device = await pieces.browser.newContext({ viewport: { width, height }, hasTouch });
      const page = await device.newPage();
      await page.goto(`${pieces.world.url}/${address}`);
      return page;
    },
  };
  beforeAll(async () => {
    pieces.world = await startWorld({ page: inject('pieces') });
    pieces.browser = await chromium.launch(installedBrowser());
  });
  afterAll(async () => {
    await pieces.browser?.close();
    await pieces.world?.stop();
  });
  return pieces;
}
