import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { LISTEN_AGAIN_MS, subscribeOrderEvents } from './order-events';

const { subscribeGraphql } = vi.hoisted(() => ({
  subscribeGraphql: vi.fn((_document: unknown, _variables: unknown, _on: { onError(error: Error): void }) => () => {}),
}));
vi.mock('../../api/subscribe-graphql', () => ({
  subscribeGraphql,
  getGraphqlWsClient: () => ({ on: () => () => {} }),
}));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(log, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

it('listens again after a refusal, and has what was missed read', () => {
  const refuseAll = () =>
    subscribeGraphql.mock.calls.splice(0).forEach(([, , on]) => on.onError(new Error('no right')));
  const told = vi.fn();
  const stop = subscribeOrderEvents('porto', told);
  refuseAll();
  vi.advanceTimersByTime(LISTEN_AGAIN_MS);
  expect(subscribeGraphql).toHaveBeenCalledTimes(2);
  expect(told.mock.calls).toEqual([[{ kind: 'reconnected' }]]);

  refuseAll();
  stop();
  expect(vi.getTimerCount()).toBe(0);

  subscribeOrderEvents('porto', told)();
  refuseAll();
  expect(vi.getTimerCount()).toBe(0);
});
