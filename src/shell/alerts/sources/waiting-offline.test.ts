import { expect, test } from 'vitest';
import type { SyncStatus } from '../../../sync/engine/sync-status';
import { waitingOffline } from './waiting-offline';

const OFFLINE: SyncStatus = {
  online: false,
  contacted: true,
  pending: 0,
  flagged: 0,
  lastAttemptAt: null,
  lastError: null,
};

test.each([
  ['with commands on their way', { pending: 2 }, 2],
  ['with an error and an empty queue', { lastError: 'timeout' }, 0],
  ['with nothing to send', {}, null],
  ['before the cloud was ever tried', { pending: 2, contacted: false }, null],
  ['once it is back', { pending: 2, online: true }, null],
])('being offline %s', (_, status, waiting) => {
  expect(waitingOffline({ ...OFFLINE, ...status })).toBe(waiting);
});
