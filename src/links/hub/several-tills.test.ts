import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startWorld } from '../../../dev/world';
import type { World } from '../../../dev/world';
import { log } from '../../platform/log';
import { openLinkedTill } from './several-tills-fixture';
import type { LinkedTill } from './several-tills-fixture';

let world: World;
let counter: LinkedTill;
let bar: LinkedTill;
beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  world = await startWorld();
  counter = await openLinkedTill(world, { terminalId: 'porto-cassa-1', userId: 'marta' });
  bar = await openLinkedTill(world, { terminalId: 'porto-cassa-2', userId: 'luca' });
  await expect.poll(() => counter.hub().state.get().commands).toBe('subscribed');
  await expect.poll(() => bar.hub().state.get().terminalCommands).toBe('subscribed');
});
afterAll(async () => {
  for (const till of [counter, bar]) till.kill();
  await world.stop();
});

const paper = () => ({
  sheets: [...world.devices.ticketPrinters.values()].flatMap(({ sheets }) => sheets).length,
  receipts: world.devices.fiscalPrinters.get('porto-rt')!.memory.documents.length,
});

it('x', async () => {
  bar.serveTable(700);
  await expect.poll(paper).toEqual({ sheets: 1, receipts: 1 });
});
