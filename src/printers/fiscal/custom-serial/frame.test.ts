import { expect, it } from 'vitest';
import { buildFrame, parseReply } from './frame';

const bytes = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));

it('frames a command', () => {
  expect(buildFrame(0, '1013')).toEqual(bytes('\u0002000101341\u0003'));
  expect(buildFrame(7, '1013')).toEqual(bytes('\u0002070101348\u0003'));
});

it.each([
  ['\u0006\u00020701104001244\u0003', { kind: 'reply', payload: '11040012' }],
  ['\u0006\u00020701104001245\u0003', { kind: 'corrupt' }],
  ['\u0006', { kind: 'incomplete' }],
  ['\u0006\u000207011', { kind: 'incomplete' }],
  ['\u0006ER', { kind: 'incomplete' }],
  ['ERR05', { kind: 'error', code: '05' }],
  ['\u0002070ERR0585\u0003', { kind: 'error', code: '05' }],
  ['\u0015', { kind: 'nack' }],
  ['$GPGGA', { kind: 'corrupt' }],
])('makes out %j', (received, reply) => expect(parseReply(bytes(received))).toMatchObject(reply));
