import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { deviceInfo } from '../../api/device-info';
import { log } from '../../platform/log';
import type { OtaClient } from '../../platform/updates/ota-client';
import { AppUpdates } from './app-updates';

/** What is under way in the till, and whether somebody is there to send it. */
let till: { pending: number; isOnline: boolean; isSignedIn: boolean; card: boolean; printing: boolean };
let changed: () => void;
let minRequiredVersionCode: number | null;
let client: { [Call in 'checkForUpdate' | 'fetchUpdate' | 'reload']: ReturnType<typeof vi.fn<OtaClient[Call]>> };
let updates: AppUpdates;

const openLink = vi.hoisted(() => vi.fn<(url: string) => Promise<void>>());
vi.mock('../../platform/open-link', () => ({ openLink }));

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.spyOn(deviceInfo, 'installedVersionCode').mockReturnValue(7);
  vi.spyOn(deviceInfo, 'manufacturer').mockResolvedValue('SUNMI');
  vi.stubGlobal('fetch', async () => {
    if (minRequiredVersionCode === null) throw new TypeError('no network');
    return Response.json({ currentVersionCode: 9, minRequiredVersionCode, apkDownloadUrl: 'https://apk' });
  });
  minRequiredVersionCode = null;
  till = { pending: 0, isOnline: true, isSignedIn: true, card: false, printing: false };
  client = {
    checkForUpdate: vi.fn(async () => null),
    fetchUpdate: vi.fn(async () => ({ mandatory: false })),
    reload: vi.fn(async () => {}),
  };
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const status = () => updates.shown.get().dialog?.status;

async function start(): Promise<void> {
  updates = new AppUpdates(client);
  updates.watch({
    audience: () => 'till',
    queue: () => (till.isSignedIn ? till : null),
    sendNow: () => void (till.pending = 0),
    isMoneyInFlight: () => till.card,
    isFiscalPrinting: () => till.printing,
    onChange: (listener) => void (changed = listener),
  });
  updates.start();
  await pass();
}

describe('a build that may not be used any more', () => {
  beforeEach(() => void (minRequiredVersionCode = 8));

  it('gives way to the store once everything is sent', async () => {
    till.pending = 3;
    await start();
    expect(status()).toEqual({ kind: 'sending', remaining: 3 });
    Object.assign(till, { pending: 1, isOnline: false });
    await pass(1000);
    expect(status()).toEqual({ kind: 'offline', remaining: 1 });
    updates.retry();
    await pass(1000);
    expect(status()).toEqual({ kind: 'sent' });
    expect(client.reload).not.toHaveBeenCalled();
  });

  it('gives way after a minute at the latest, with the rest kept for later', async () => {
    till.pending = 3;
    await start();
    await pass(59_000);
    expect(status()).toEqual({ kind: 'sending', remaining: 3 });
    await pass(1000);
    expect(status()).toEqual({ kind: 'released' });
  });

  it('is found before anybody is there to send: nothing passes for sent', async () => {
    Object.assign(till, { pending: 2, isSignedIn: false });
    await start();
    expect(status()).toEqual({ kind: 'released' });
    till.isSignedIn = true;
    changed();
    await pass();
    expect(status()).toEqual({ kind: 'sending', remaining: 2 });
  });

  it('stands back while a card is charged, and stays known without the network', async () => {
    till.card = true;
    await start();
    expect(updates.shown.get()).toMatchObject({ dialog: null, chip: null });
    minRequiredVersionCode = null;
    await pass(15 * 60_000);
    till.card = false;
    changed();
    await pass();
    expect(status()).toEqual({ kind: 'sent' });
  });

  it.each([
    { refused: 0, outcome: null },
    { refused: 1, outcome: "Il market non si è aperto: è stato avviato il download dell'APK." },
    { refused: 2, outcome: 'Non è stato possibile aprire:\nhttps://apk\n\nContatta il supporto.' },
  ])('with $refused addresses refused says $outcome', async ({ refused, outcome }) => {
    openLink.mockReset().mockResolvedValue();
    for (let n = 0; n < refused; n += 1) openLink.mockRejectedValueOnce(new Error('no application'));
    await start();
    updates.install();
    await pass();
    expect(updates.shown.get().outcomeText).toBe(outcome);
  });
});

it('tells whoever chose the moment for a new build that no store opened', async () => {
  minRequiredVersionCode = 5;
  openLink.mockReset().mockRejectedValueOnce(new Error('no application')).mockResolvedValue();
  await start();
  expect(updates.shown.get().chip).toMatchObject({ source: 'native' });
  expect(await updates.confirmChip()).toBe(false);
  expect(updates.shown.get().outcomeText).toMatch(/^Il market non si è aperto/);
  expect(await updates.confirmChip()).toBe(true);
});

describe('new scripts', () => {
  it('restart the till by themselves when they have to, and cut nothing off', async () => {
    client.checkForUpdate.mockResolvedValue({ mandatory: true });
    till.pending = 1;
    await start();
    expect(status()).toEqual({ kind: 'sending', remaining: 1 });
    Object.assign(till, { pending: 0, card: true });
    await pass(30_000);
    till.card = false;
    await pass(1000);
    expect(status()).toEqual({ kind: 'restarting' });

    // Paid at the last moment, and the receipt comes after it.
    till.card = true;
    await pass(10_000);
    Object.assign(till, { card: false, printing: true });
    await pass(10_000);
    expect(client.reload).not.toHaveBeenCalled();
    till.printing = false;
    await pass(2000);
    expect(client.reload).toHaveBeenCalledOnce();
  });

  it('don’t wait for a printer that never answers', async () => {
    client.checkForUpdate.mockResolvedValue({ mandatory: true });
    till.printing = true;
    await start();
    await pass(59_000);
    expect(client.reload).not.toHaveBeenCalled();
    await pass(2000);
    expect(client.reload).toHaveBeenCalledOnce();
  });

  it.each([
    { failure: 'is refused', reload: () => Promise.reject(new Error('off')), after: 700 },
    { failure: 'never comes', reload: () => Promise.resolve(), after: 10_700 },
    { failure: 'has no answer', reload: () => new Promise<void>(() => {}), after: 40_700 },
  ])('leave the till usable when the restart that somebody asked for $failure', async ({ reload, after }) => {
    client.checkForUpdate.mockResolvedValue({ mandatory: false });
    client.reload.mockImplementation(reload);
    await start();
    expect(updates.shown.get()).toMatchObject({ dialog: null, chip: { source: 'ota', holdReason: null } });
    void updates.confirmChip();
    await pass(after);
    expect(status()).toEqual({ kind: 'reload-failed' });
    updates.giveUp();
    expect(updates.shown.get()).toMatchObject({ dialog: null, chip: { source: 'ota' } });
    void updates.confirmChip();
    await pass(700);
    expect(client.reload).toHaveBeenCalledTimes(2);
  });

  it('leave the screen to a card payment that somebody began after all', async () => {
    client.checkForUpdate.mockResolvedValue({ mandatory: false });
    till.pending = 1;
    await start();
    void updates.confirmChip();
    expect(status()).toEqual({ kind: 'sending', remaining: 1 });
    Object.assign(till, { pending: 0, card: true });
    changed();
    expect(updates.shown.get()).toMatchObject({ dialog: null, chip: { holdReason: expect.stringContaining('carta') } });
    await pass(30_000);
    expect(client.reload).not.toHaveBeenCalled();
  });

  it('are downloaded once, and again only for a mandatory one', async () => {
    client.checkForUpdate.mockResolvedValue({ mandatory: false });
    await start();
    await pass(15 * 60_000);
    expect(client.fetchUpdate).toHaveBeenCalledOnce();
    client.checkForUpdate.mockResolvedValue({ mandatory: true });
    await pass(15 * 60_000);
    expect(client.fetchUpdate).toHaveBeenCalledTimes(2);
    await pass(700);
    expect(client.reload).toHaveBeenCalledOnce();
  });

  it('that can’t be downloaded are tried again, until they are withdrawn', async () => {
    client.checkForUpdate.mockResolvedValue({ mandatory: true });
    client.fetchUpdate.mockRejectedValue(new Error('cut'));
    await start();
    expect(status()).toMatchObject({ kind: 'failed' });
    updates.retry();
    await pass();
    expect(client.fetchUpdate).toHaveBeenCalledTimes(2);
    client.checkForUpdate.mockResolvedValue(null);
    await pass(15 * 60_000);
    expect(status()).toBeUndefined();
  });
});
