import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { NoticeData, NotificationService } from '../../../platform/notifications/notification-service';

const navigation = vi.hoisted(() => ({
  isReady: vi.fn(() => true),
  navigate: vi.fn(),
  getCurrentRoute: vi.fn(() => ({ name: 'Work' })),
}));
vi.mock('../../../ui/navigation/pos-navigation-ref', () => ({ posNavigationRef: navigation }));

const taps = vi.hoisted(() => ({ launch: null as NoticeData | null, now: (_data: NoticeData) => {} }));
vi.mock('../../../platform/notifications', () => ({
  notificationService: {
    lastTapped: async () => taps.launch,
    onTapped(handler) {
      taps.now = handler;
      return () => {};
    },
  } satisfies Partial<NotificationService>,
}));

let till: { locationId: string | null; mayOpenWorks: boolean; elsewhere: string[]; goOn: () => void };

/** An app that has just started. */
async function start(launch: NoticeData | null = null) {
  vi.resetModules();
  taps.launch = launch;
  till = { locationId: null, mayOpenWorks: true, elsewhere: [], goOn: () => {} };
  const { followNotificationTaps } = await import('./notification-taps');
  return () =>
    followNotificationTaps({
      mayOpenWorks: () => till.mayOpenWorks,
      locationId: () => till.locationId,
      onElsewhere(locationId, goOn) {
        till.elsewhere.push(locationId);
        till.goOn = goOn;
      },
    });
}

beforeEach(() => {
  vi.useFakeTimers();
  navigation.navigate.mockClear();
  navigation.isReady.mockReturnValue(true);
});
afterEach(() => void vi.useRealTimers());

const WORK = { locationId: 'porto', workId: 'int-spine' };

it.each([
  { data: WORK, here: 'porto', opens: ['WorkDetail', { workId: 'int-spine' }] },
  { data: WORK, here: null, opens: ['WorkDetail', { workId: 'int-spine' }] },
  { data: { ...WORK, workId: ' ' }, here: 'porto', opens: ['Work'] },
  { data: WORK, here: 'boccadasse', opens: ['Work'], elsewhere: ['porto'] },
  { data: WORK, here: 'porto', mayOpenWorks: false },
  { data: { ...WORK, locationId: ' ' }, here: 'porto' },
  { data: { ...WORK, locationId: 7 }, here: 'porto' },
])('at $here, a tap on $data opens $opens', async ({ data, here, mayOpenWorks = true, opens, elsewhere = [] }) => {
  const follow = await start();
  follow();
  Object.assign(till, { locationId: here, mayOpenWorks });
  taps.now(data);
  expect(navigation.navigate.mock.calls).toEqual(opens ? [opens] : []);
  expect(till.elsewhere).toEqual(elsewhere);
});

it('never opens the work of another location, also when the tap came before the till had opened', async () => {
  navigation.isReady.mockReturnValue(false);
  const follow = await start(WORK);
  const signOut = follow();
  await vi.advanceTimersByTimeAsync(2000);
  expect(navigation.navigate).not.toHaveBeenCalled();
  till.locationId = 'boccadasse';
  navigation.isReady.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(250);
  expect(navigation.navigate.mock.calls).toEqual([['Work']]);
  expect(till.elsewhere).toEqual(['porto']);

  // Whoever signs in next didn't tap it.
  signOut();
  follow();
  await vi.advanceTimersByTimeAsync(2000);
  expect(navigation.navigate).toHaveBeenCalledOnce();
});

it('leads to the work at its own location, once nothing unsaved is left behind here', async () => {
  const follow = await start();
  follow();
  till.locationId = 'boccadasse';
  navigation.getCurrentRoute.mockReturnValue({ name: 'WorkCompile' });
  taps.now(WORK);
  await vi.advanceTimersByTimeAsync(2000);
  expect(till.elsewhere).toEqual([]);
  navigation.getCurrentRoute.mockReturnValue({ name: 'Work' });
  await vi.advanceTimersByTimeAsync(250);
  expect(till.elsewhere).toEqual(['porto']);

  navigation.navigate.mockClear();
  till.goOn();
  await vi.advanceTimersByTimeAsync(2000);
  expect(navigation.navigate).not.toHaveBeenCalled();
  till.locationId = 'porto';
  await vi.advanceTimersByTimeAsync(250);
  expect(navigation.navigate.mock.calls).toEqual([['WorkDetail', { workId: 'int-spine' }]]);
});

it('forgets a tap that nobody could follow for ten seconds, or that another one has replaced', async () => {
  navigation.isReady.mockReturnValue(false);
  const follow = await start();
  follow();
  taps.now(WORK);
  taps.now({ ...WORK, workId: 'int-consegna' });
  await vi.advanceTimersByTimeAsync(9000);
  navigation.isReady.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(navigation.navigate.mock.calls).toEqual([['WorkDetail', { workId: 'int-consegna' }]]);

  navigation.isReady.mockReturnValue(false);
  taps.now(WORK);
  await vi.advanceTimersByTimeAsync(10_000);
  navigation.isReady.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(navigation.navigate).toHaveBeenCalledOnce();
});
