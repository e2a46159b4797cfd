import { expect, it, vi } from 'vitest';
import { noteCloudLine, onCloudReturn } from '../../api/cloud-line';
import { userPool } from './user-pool';

it('lets a device that began the day without a line hear that it is back', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Network request failed')));
  const back = vi.fn();
  onCloudReturn(back);
  // The night was too long for its token, and without one nothing else is asked.
  await expect(userPool('https://pool.test/', 1000)('GetTokensFromRefreshToken', {})).rejects.toThrow();
  noteCloudLine(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(back).toHaveBeenCalledOnce();
});
