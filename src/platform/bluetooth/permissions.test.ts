import { beforeEach, expect, it, vi } from 'vitest';

const android = vi.hoisted(() => ({ Version: 0, refused: '', asked: [] as string[] }));
vi.mock('react-native', () => ({
  Platform: android,
  PermissionsAndroid: {
    PERMISSIONS: new Proxy({}, { get: (_, name) => name }),
    requestMultiple: async (names: string[]) => {
      android.asked = names;
      return Object.fromEntries(names.map((name) => [name, name === android.refused ? 'denied' : 'granted']));
    },
  },
}));
beforeEach(() => vi.resetModules());

const COARSE = 'ACCESS_COARSE_LOCATION';
const NEARBY = ['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT', COARSE];

it.each([
  ['Android 11 links to a phone', 30, false, [COARSE]],
  ['Android 11 looks for one', 30, true, [COARSE, 'ACCESS_FINE_LOCATION']],
  ['Android 12 links to a phone', 31, false, NEARBY],
  ['Android 12 looks for one', 31, true, NEARBY],
])('%s with what it must ask for, and no more', async (_who, version, toSearch, permissions) => {
  Object.assign(android, { Version: version, refused: '' });
  const { requestBluetoothPermissions } = await import('./permissions');
  expect(await requestBluetoothPermissions(toSearch)).toBe(true);
  expect(android.asked).toEqual(permissions);
  android.refused = permissions.at(-1)!;
  expect(await requestBluetoothPermissions(toSearch)).toBe(false);
});
