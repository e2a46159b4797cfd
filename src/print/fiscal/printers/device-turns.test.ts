import { expect, it, vi } from 'vitest';
import { createDeviceTurns } from './device-turns';

it('lets one at a time talk to a printer, whatever becomes of the others', async () => {
  const onFree = vi.fn<() => void>();
  const { withDevice, isBusy } = createDeviceTurns(onFree);
  const said: string[] = [];
  const talk = (name: string, isOver?: Promise<void>) => async () => {
    said.push(`${name} begins`);
    await isOver;
    said.push(`${name} ends`);
    if (name === 'receipt') throw new Error('cut');
  };
  const [printing, copying] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const receipt = expect(withDevice('rt', talk('receipt', printing.promise))).rejects.toThrow('cut');
  const copy = withDevice('rt', talk('copy', copying.promise), 'collection');
  await withDevice('other', talk('ticket'));
  expect([isBusy('rt'), onFree.mock.calls.length]).toEqual([true, 1]);
  printing.resolve();
  await receipt;
  // Whoever collects copies can wait: the next document may come.
  expect([isBusy('rt'), onFree.mock.calls.length]).toEqual([false, 2]);
  copying.resolve();
  await copy;
  expect(said).toEqual(['receipt begins', 'ticket begins', 'ticket ends', 'receipt ends', 'copy begins', 'copy ends']);
});
