import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type BrowserContext, type Page, type Route, type WebSocketRoute } from 'playwright-core';
import { inject, it as base } from 'vitest';
import { CLOUD_ROOT } from '../dev/cloud/addresses';
import { DEMO_PASSWORD } from '../dev/cloud/demo/staff';
import { installedBrowser } from '../dev/web/browser';
import { startWorld } from '../dev/world';

const BEYOND_THE_TILL = new RegExp(`^[^?]*${CLOUD_ROOT}`);

/** Every device has one, which shows a moving picture. */
const CAMERA = ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'];

/** What becomes of a call to the cloud. The app itself lies on the device, and opens in any case. */
const NETWORKS = {
  on: (route: Route) => route.continue(),
  off: (route: Route) => route.abort(),
  silent: () => {},
  /** The cloud is there, but neither takes nor tells anything. */
  busy: (route: Route) => route.fulfill({ status: 429 }),
};

/** A device with the till on it, and the hands of whoever uses it. */
export class TillPage {
  readonly device: BrowserContext;
  private readonly files: string;
  /** Another one after each restart. */
  page!: Page;
  private reached: keyof typeof NETWORKS = 'on';
  /** On which the cloud tells news. */
  private readonly lines = new Set<WebSocketRoute>();

  private constructor(device: BrowserContext, files: string) {
    this.device = device;
    this.files = files;
  }

  static async open(address: string, width = 1280, height = 800): Promise<TillPage> {
    // In a private window every page of the database would go through another process.
    const files = await mkdtemp(join(tmpdir(), 'till-'));
    const viewport = { width, height };
    const baseURL = new URL(address).origin;
    const options = { ...installedBrowser(), args: CAMERA, baseURL, viewport };
    const device = await chromium.launchPersistentContext(files, options);
    const till = new TillPage(device, files);
    await device.route(BEYOND_THE_TILL, (route) => NETWORKS[till.reached](route));
    await device.routeWebSocket(BEYOND_THE_TILL, till.openLine);
    await till.launch(address);
    return till;
  }

  set network(network: keyof typeof NETWORKS) {
    this.reached = network;
    if (network === 'on') return;
    for (const line of this.lines) void line.close();
    this.lines.clear();
  }

  private openLine = (line: WebSocketRoute): void => {
    if (this.reached === 'off') return void line.close();
    if (this.reached === 'silent') return;
    this.lines.add(line);
    line.connectToServer();
  };

  async launch(address = '/'): Promise<void> {
    this.page = await this.device.newPage();
    await this.page.goto(address);
  }

  async close(): Promise<void> {
    await this.device.close();
    await rm(this.files, { recursive: true, force: true });
  }

  /** What is in front when several carry the name: pages below stay where they are. */
  button = (name: string | RegExp) => this.page.getByRole('button', { name, exact: true }).last();
  text = (words: string | RegExp) => this.page.getByText(words).last();

  /** The app ends without a word. */
  async die(): Promise<void> {
    const dead = this.page;
    const session = await this.device.newCDPSession(dead);
    session.send('Page.crash').catch(() => {});
    await dead.waitForEvent('crash');
    await dead.close();
  }

  /** The app dies, and somebody opens it again. */
  async restart(): Promise<void> {
    await this.die();
    await this.launch();
  }

  /** Somebody had another app in front, and has this one again. */
  comeBack = () => this.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));

  async signIn(name: string): Promise<void> {
    await this.page.getByLabel('Email').fill(`${name}@levante.test`);
    await this.page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
    await this.button('Accedi').click();
  }

  async chooseTill(till = 'Cassa sala', menu = 'Ristorante'): Promise<void> {
    await this.confirm(till, menu);
    await this.button('Apri il menu').waitFor();
  }

  /** Makes choices in the session screen, and says that they are right. */
  async confirm(...choices: string[]): Promise<void> {
    for (const choice of choices) await this.button(new RegExp(`^${choice}`)).click();
    await this.button('Conferma').click();
  }

  /** From an empty device to a till at work. */
  async start(name = 'marta'): Promise<void> {
    await this.signIn(name);
    await this.chooseTill();
  }
}

// Vitest reads out of the pattern what a fixture needs, also when that is nothing.
/* oxlint-disable no-empty-pattern */

/** Each journey has a world of its own, and as many devices in it as it opens. */
export const it = base
  .extend('world', async ({}, { onCleanup }) => {
    const world = await startWorld({ page: inject('page') });
    onCleanup(world.stop);
    return world;
  })
  .extend('openTill', async ({ world }, { onCleanup }) => {
    const tills: TillPage[] = [];
    onCleanup(async () => {
      for (const till of tills) await till.close();
    });
    /** Devices with a name of their own have a place of their own on the restaurant's network. */
    return async (width?: number, height?: number, name?: string) => {
      const till = await TillPage.open(name ? world.addressOf(name) : world.tillAddress, width, height);
      tills.push(till);
      return till;
    };
  });
