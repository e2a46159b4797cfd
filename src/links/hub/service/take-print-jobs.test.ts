import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { openTillDb } from '../../../store/db/open-till';
import { markCommandPrinted, wasCommandPrinted } from '../../../sync/outbox/printed-commands';
import type { HubDeps } from '../hub-deps';
import { onOrderTicket, onPayment } from './take-print-jobs';

/** What the hub does, in order. */
let deeds: string[];
let hub: HubDeps;
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  deeds = [];
  const given: Partial<HubDeps> = {
    db: openTillDb(':memory:'),
    locationId: 'porto',
    terminalId: 'c1',
    now: () => new Date(),
    fiscalPrinters: [{}] as never,
    publish: async (topic, body) => void deeds.push(`${topic.split('/c1/')[1]} ${JSON.stringify(body)}`),
    onCatalogChanged: () => void deeds.push('reads the catalogue'),
    ledger: {
      upsertQueued: ({ id, kind }: { id: string; kind: string }) => deeds.push(`records ${kind} ${id}`),
      printerIdOf: (id: string) => (id === 'own' ? 'rt' : null),
    } as never,
    queue: {
      enqueue: async ({ id }: { id: string }) => deeds.push(`prints ${id}`),
      expedite: (id: string) => deeds.push(`hurries ${id}`) > 0,
    } as never,
  };
  hub = given as HubDeps;
  markCommandPrinted(hub.db, 'printed here', '2026-03-01');
});

const firedAt = '2026-03-01T20:30:00Z';
const sale = { paymentId: 'p', timestamp: firedAt };
const urgent = { type: 'receipt_urgent', urgent: { paymentId: 'p', locationId: 'porto', requestedAt: firedAt } };

it.each<[typeof onPayment, unknown, string[]]>([
  [
    onOrderTicket,
    { dedupKey: 's', firedAt, kind: 'correction' },
    ['records order_ticket s', 'order-tickets/ack/s {"dedupKey":"s"}', 'prints s'],
  ],
  [onOrderTicket, { dedupKey: 's', firedAt, commandId: 'printed here' }, ['order-tickets/ack/s {"dedupKey":"s"}']],
  [onOrderTicket, { dedupKey: 's' }, []],
  [onOrderTicket, [{ dedupKey: 's', firedAt }], []],
  [
    onPayment,
    JSON.stringify({ ...sale, action: 'void_receipt', correlationId: 7 }),
    ['records void p_void', 'payments/ack/p_void {"paymentId":"p","correlationId":7}', 'prints p_void'],
  ],
  [onPayment, urgent, ['hurries p']],
  [onPayment, 'ciao', []],
])('%o: %j', async (take, message, expected) => {
  await take(hub, message);
  expect(deeds).toEqual(expected);
});

it('lets no replay of a gesture print what the cloud has sent', async () => {
  await onOrderTicket(hub, { dedupKey: 's', firedAt, commandId: 'c' });
  expect(wasCommandPrinted(hub.db, 'c', 'server')).toBe(true);
});

it('acknowledges only what it has, and prints what it could not acknowledge', async () => {
  hub.publish = async () => Promise.reject(new Error('no line'));
  await onPayment(hub, sale);
  expect(deeds).toEqual(['records receipt p', 'prints p']);

  deeds = [];
  hub.ledger.upsertQueued = () => {
    throw new Error('disk full');
  };
  await onPayment(hub, sale);
  expect(deeds).toEqual([]);
});

it.each([
  ['a receipt', sale, 'reads the catalogue'],
  ['the void of another till’s receipt', { ...sale, action: 'void_receipt' }, 'reads the catalogue'],
  [
    'the void of what it issued as the hub before',
    { ...sale, paymentId: 'own', action: 'void_receipt' },
    'prints own_void',
  ],
])('drives no printer, as far as it knows, and gets %s', async (_what, message, next) => {
  await onPayment({ ...hub, fiscalPrinters: [] }, message);
  expect(deeds.slice(2)).toEqual([next]);
});
