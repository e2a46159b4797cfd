import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { readCallHistory } from '../../store/calls/call-history';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { CallAtHand } from './call-at-hand';
import { followCalls } from './follow-calls';

it('opens an ignored call no second time when the phone was out of reach, but the next one of the same person', () => {
  const atHand = new CallAtHand();
  const { calling, indicator } = followCalls(openTillDb(':memory:'), atHand);
  const giulia = { number: '+393471234501', name: 'Giulia' };
  indicator('+CIEV: 3,1');
  calling(giulia);
  atHand.show('closed');
  indicator('+CIEV: 3,1');
  calling({ ...giulia });
  expect(atHand.get()).toMatchObject({ is: 'ringing', shown: 'closed' });
  indicator('+CIEV: 3,0');
  calling(giulia);
  expect(atHand.get()).toMatchObject({ is: 'ringing', shown: 'open' });
});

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
