import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { readCallHistory } from '../../store/calls/call-history';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { CallAtHand } from './call-at-hand';
import { followCalls } from './follow-calls';

it('writes a call down as soon as the disk takes it', async () => {
  vi.spyOn(log, 'error').mockReturnValue();
  const disk = new FailingDisk();
  const db = openTillDb(':memory:', undefined, disk.open);
  const { calling, indicator } = followCalls(db, new CallAtHand());
  calling({ number: '+393471234501', name: '' });
  disk.failNext(3, /INSERT INTO local_call/);
  for (const line of ['+CIEV: 3,1', '+CIEV: 2,1', '+CIEV: 2,0']) indicator(line);
  expect(readCallHistory(db)).toEqual([]);
  await expect.poll(() => readCallHistory(db)).toMatchObject([{ phoneNumber: '+393471234501', outcome: 'answered' }]);
});
