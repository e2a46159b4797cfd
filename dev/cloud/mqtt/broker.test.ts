import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { CreateOrderDocument } from '../../../src/api/operations/orders/orders';
import { log } from '../../../src/platform/log';
import { isSubscribeDenied } from '../../../src/platform/mqtt/mqtt';
import { startWorld, type World } from '../../world';
import { askAs } from '../ask-as';
import { linkedTill } from './linked-till';

const HUB = 'locations/porto/hub';
const OWN = 'locations/porto/terminals/porto-cassa-1';
const ORDER_TICKETS = `${OWN}/order-tickets`;

let world: World;
let hub: ReturnType<typeof linkedTill>;
beforeAll(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
  world = await startWorld();
  hub = linkedTill(world, 'marta', 'hub-device');
});
afterAll(async () => {
  await hub.manager.stop();
  await world.stop();
});
beforeEach(() => hub.manager.start({ locationId: 'porto', terminalId: 'porto-cassa-1', userId: 'marta' }));

const ticket = (id: string) =>
  ({
    id,
    locationId: 'porto',
    terminalId: 'porto-cassa-1',
    topic: 'order-tickets',
    message: { dedupKey: id },
  }) as const;

it('brings what is to be printed until the till says that it has it', async () => {
  const { printJobs } = world.cloud.state;
  printJobs.put(ticket('waited'));
  const heard: unknown[] = [];
  await hub.service.subscribe(ORDER_TICKETS, (message) => heard.push((message as { dedupKey: string }).dedupKey));
  await expect.poll(() => heard).toEqual(['waited']);
  printJobs.put(ticket('new'));
  await expect.poll(() => heard).toEqual(['waited', 'new']);

  const acknowledge = (id: string) =>
    hub.service.publish(`${ORDER_TICKETS}/ack/${id}`, { dedupKey: id }, { retain: true });
  await acknowledge('waited');
  await expect.poll(() => [...printJobs].map(({ id }) => id)).toEqual(['new']);
  world.broker.faults.loseNextAck();
  await acknowledge('new');
  await expect.poll(() => heard).toEqual(['waited', 'new', 'new']);
  await acknowledge('new');
  await expect.poll(() => printJobs.size).toBe(0);
});

it('sends commands and hears what came of them', async () => {
  let done = 0;
  await hub.service.subscribe(`${HUB}/commands`, (message) => {
    done += 1;
    const { commandId } = message as { commandId: string };
    void hub.service.publish(`${HUB}/command-results`, { commandId, type: 'restart', ok: true });
  });
  world.broker.faults.doubleNextMessage();
  expect(await world.broker.commandHub('porto', { type: 'restart' })).toMatchObject({ type: 'restart', ok: true });
  await expect.poll(() => done).toBe(2);
  await hub.service.publish(`${HUB}/status`, { printers: [] });
  await expect.poll(() => world.broker.hubStatus('porto')).toEqual({ printers: [] });
});

it('tells the tills of another menu, and not of an order', async () => {
  const noticed = vi.fn();
  await hub.service.subscribe(`${OWN}/catalog-changes`, noticed);
  const input = { id: 'o1', locationId: 'porto', channel: 'dine_in', people: 2 };
  expect(askAs(world.cloud, 'marta')(CreateOrderDocument, { input } as never).refusal).toBeUndefined();
  const { products } = world.cloud.state;
  products.put({ ...products.get('caffe')!, name: 'Espresso' });
  await expect.poll(() => noticed.mock.calls.length).toBe(1);
});

it('lets a till hear and say only what is its own', async () => {
  const other = linkedTill(world, 'luca', 'other-device');
  await other.manager.start({ locationId: 'porto', terminalId: 'porto-cassa-2', userId: 'luca' });
  const denied = 'locations/porto/terminals/porto-cassa-2/payments';
  world.broker.faults.deny(denied);
  for (const topic of [`${HUB}/commands`, ORDER_TICKETS, denied]) {
    expect(await other.service.subscribe(topic, () => {}).catch(isSubscribeDenied)).toBe(true);
  }
  // The broker answers by ending the connection, and whoever waits hears of it at once.
  await expect(other.service.publish(`${HUB}/status`, {})).rejects.toThrow();
  await expect.poll(() => other.manager.state.get().connectionState).toBe('disconnected');
  await expect(hub.service.publish(`${ORDER_TICKETS}/ack/a+b`, {})).rejects.toThrow('non si pubblica');
  expect(hub.service.isAlive()).toBe(true);
  await other.manager.stop();
});
