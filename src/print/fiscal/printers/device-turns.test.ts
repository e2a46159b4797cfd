import { expect, it, vi } from 'vitest';
import { createDeviceTurns } from './device-turns';

it('lets one at a time talk to a printer, whatever becomes of the others', async () => {
  const onFree = vi.fn<() => void>();
  const { withDevice, isBusy } = createDeviceTurns(onFree);
  const said: string[] = [];
  const talk = (name: string, ms: number) => async () => {
    said.push(`${name} begins`);
    await new Promise((resolve) => setTimeout(resolve, ms));
    said.push(`${name} ends`);
    if (name === 'receipt') throw new Error('cut');
  };
  const receipt = expect(withDevice('rt', talk('receipt', 10))).rejects.toThrow('cut');
  const copy = withDevice('rt', talk('copy', 0), 'collection');
  await withDevice('other', talk('ticket', 0));
  expect([isBusy('rt'), onFree.mock.calls.length]).toEqual([true, 1]);
  await receipt;
  // Whoever collects copies can wait: the next document may come.
  expect([isBusy('rt'), onFree.mock.calls.length]).toEqual([false, 2]);
  await copy;
  expect(said).toEqual(['receipt begins', 'ticket begins', 'ticket ends', 'receipt ends', 'copy begins', 'copy ends']);
});
