/*
 * Checks what a hub reports of itself, and how often. A hand-made set of hub dependencies, with
 * only the parts the status reads, serves both tests: one builds the status directly, the other
 * runs the heartbeat on fake timers and counts the calls to publish. The database is real but in
 * memory, since the wish for live updates is stored there.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openTillDb } from '../../../store/db/open-till';
import type { HubDeps } from '../hub-deps';
import { writeHubRealtime } from './hub-realtime';
import { buildHubStatus, type HubStatus } from './hub-status';
import { startStatusHeartbeat } from './status-heartbeat';

/**
 * Oldest first, from 20:10 to 20:34, with the minute as the amount, so the amounts show which
 * documents were kept and in what order.
 */
const failed = Array.from({ length: 25 }, (_, minute) => ({
  kind: 'receipt',
  jobAt: `2026-03-01T20:${10 + minute}`,
  amountCents: minute,
  error: 'previous_day',
}));

const publish = vi.fn<(topic: string, status: HubStatus) => Promise<void>>(async () => {});
const given: Partial<HubDeps> = {
  db: openTillDb(':memory:'),
  locationId: 'porto',
  fiscalPrinters: [
    { id: 'new', name: 'Nuova', ip: null, enabled: false },
    { id: 'rt', name: 'Banco', ip: '10.0.0.9', enabled: true },
  ] as never,
  printers: [{ id: 'oven', name: 'Forno', address: '10.0.0.8' }] as never,
  // The fiscal printer is read twice and the later reading must win. The oven answers without a
  // known health, and the new printer has no reading at all.
  printerReadings: () =>
    [
      { printerId: 'rt', reachable: false, health: 'no_paper' },
      { printerId: 'rt', reachable: true, health: 'ok' },
      { printerId: 'oven', reachable: true, health: null },
    ] as never,
  queue: { snapshot: () => ({ running: 1, pending: 2, paused: false, fiscal: {} }) } as never,
  fiscal: {
    capabilities: (id: string) => (id === 'rt' ? { restart: true } : null),
    // False is an answer and has to be shown; null means that nobody knows, and leaves the field
    // out.
    zReportSaving: (id: string) => (id === 'rt' ? false : null),
  } as never,
  ledger: { counts: () => ({ failed: 25 }), failed: () => failed } as never,
  publish,
};
const hub = given as HubDeps;

afterEach(() => void vi.useRealTimers());

it('shows the printers as last heard, and the latest documents that failed', () => {
  const { printers, queue, emissions } = buildHubStatus(hub);
  expect(printers).toMatchObject([
    { id: 'new', address: '', health: 'out_of_service', reachable: false, enabled: false, canRestart: false },
    { id: 'rt', health: 'ok', reachable: true, kind: 'fiscal', canRestart: true, zReportSaving: false },
    { id: 'oven', health: 'out_of_service', reachable: true, kind: 'thermal', enabled: true, canRestart: false },
  ]);
  expect(printers[0]).not.toHaveProperty('zReportSaving');
  expect(queue).toEqual({ running: 1, pending: 2, paused: false });
  // Of the 25 failures the newest 20 remain, with amounts from 24 down to 5.
  expect(emissions.failedDocuments!.map(({ amountCents }) => amountCents)).toEqual(
    Array.from({ length: 20 }, (_, index) => 24 - index),
  );
  expect(emissions.failedDocuments![0]!.reason).toBe('arrivato da un altro giorno: stampo o scarto?');
});

it('tells the cloud once a minute how it is, and all the time while somebody watches', async () => {
  vi.useFakeTimers();
  const onError = vi.fn();
  const stop = startStatusHeartbeat(hub, { onPublished() {}, onError });
  const publishedIn = async (ms: number) => {
    publish.mockClear();
    await vi.advanceTimersByTimeAsync(ms);
    return publish.mock.calls.length;
  };
  // Beats come every 10 seconds. The first five add up to 50 seconds of silence and publish
  // nothing; the sixth reaches 60 and publishes once.
  expect([await publishedIn(50_000), await publishedIn(10_000)]).toEqual([0, 1]);
  writeHubRealtime(hub.db, true);
  // Set before the calls are cleared, which forgets past calls but keeps this one failure.
  publish.mockRejectedValueOnce(new Error('late'));
  // All three beats publish while somebody watches: the first fails and is reported, and the next
  // two still go out.
  expect(await publishedIn(30_000)).toBe(3);
  expect(onError).toHaveBeenCalledOnce();
  stop();
  expect(await publishedIn(60_000)).toBe(0);
});
