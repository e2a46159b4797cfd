import { expect, it } from 'vitest';
import { applyCiev, NO_CALL } from './apply-ciev';

const SPEAKING = { callState: 'active', callActive: true } as const;

it.each([
  ['+CIEV: 3,1', NO_CALL, { callState: 'incoming', callActive: false }],
  ['+CIEV:3,0', NO_CALL, { callState: 'missed', callActive: false, outcome: 'missed' }],
  ['+CIEV: 2,1', NO_CALL, SPEAKING],
  ['+CIEV: 3,0', SPEAKING, null],
  ['+CIEV: 3,1', SPEAKING, { callState: 'incoming', callActive: true }],
  ['+CIEV: 2,0', SPEAKING, { callState: 'ended', callActive: false, outcome: 'answered' }],
  ['+CIEV: 2,0', NO_CALL, { callState: 'ended', callActive: false }],
  ['+CIEV: 2,7', SPEAKING, null],
  ['+CIEV: 1,1', NO_CALL, null],
  ['+CIEV: 2, 1', NO_CALL, null],
  ['RING 2,1', NO_CALL, null],
] as const)('%s', (line, now, change) => {
  expect(applyCiev(line, now)).toEqual(change);
});
