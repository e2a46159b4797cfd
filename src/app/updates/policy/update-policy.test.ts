import { expect, it } from 'vitest';
import { parseUpdateConfig, resolveUpdateStatus } from './update-config';
import { resolveUpdateRoute } from './update-route';

const APK = 'https://assets.brimel.test/pos/till.apk';
const POLICY = { currentVersionCode: 40, minRequiredVersionCode: 35, apkDownloadUrl: APK };
const SUNMI = { currentVersionCode: 38, minRequiredVersionCode: 30 };

it.each([
  null,
  [POLICY],
  { ...POLICY, currentVersionCode: 34 },
  { ...POLICY, currentVersionCode: '40' },
  { ...POLICY, minRequiredVersionCode: 3.5 },
  { ...POLICY, minRequiredVersionCode: -1 },
  { ...POLICY, apkDownloadUrl: 'http://assets.brimel.test/pos/till.apk' },
  { ...POLICY, stores: null },
  { ...POLICY, stores: { play: { currentVersionCode: 40 } } },
  { ...POLICY, stores: { sunmi: null } },
])('goes by no part of the file %j', (body) => {
  expect(parseUpdateConfig(body)).toBeNull();
});

it.each([
  { installed: 40, source: 'apk', status: 'up_to_date' },
  { installed: 39, source: 'apk', status: 'optional' },
  { installed: 35, source: 'apk', status: 'optional' },
  { installed: 34, source: 'play', status: 'required' },
  { installed: 38, source: 'sunmi', status: 'up_to_date' },
  { installed: 34, source: 'sunmi', status: 'optional' },
  { installed: 0, source: 'sunmi', status: 'required' },
] as const)('build $installed from $source is $status', ({ installed, source, status }) => {
  const config = parseUpdateConfig({ ...POLICY, stores: { sunmi: SUNMI }, notes: 'Natale' })!;
  expect(resolveUpdateStatus(config, installed, source)).toBe(status);
});

it.each([
  { maker: 'SUNMI', installer: ' com.android.vending ', source: 'play', url: 'market://details?id=com.brimel.pos' },
  {
    maker: ' sunmi ',
    installer: '',
    source: 'sunmi',
    url: 'market://woyou.market/appDetail?packageName=com.brimel.pos',
    fallback: APK,
  },
  { maker: 'Lenovo', installer: '', source: 'apk', url: APK },
])('a device of "$maker" with installer "$installer" updates from $source', (device) => {
  const { maker, installer, source, url, fallback = url } = device;
  expect(resolveUpdateRoute(POLICY, maker, installer)).toEqual({ source, url, fallback });
});
