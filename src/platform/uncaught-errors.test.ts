import { expect, it, vi } from 'vitest';
import { outlive } from './uncaught-errors';

it('lets Android end the app at any error but those that pass', () => {
  const end = vi.fn();
  let handler = end;
  const utils = { getGlobalHandler: () => handler, setGlobalHandler: (next: typeof end) => void (handler = next) };
  vi.stubGlobal('ErrorUtils', utils);
  outlive((error) => error === 'full');
  handler('full', true);
  handler('broken', true);
  expect(end.mock.calls).toEqual([['broken', true]]);
  vi.unstubAllGlobals();
});
