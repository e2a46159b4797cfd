import { expect, test } from 'vitest';
import { cardRoute, type CardSetup } from './card-route';
import { methodAvailability } from './method-availability';

const withoutAddress = { kind: 'unusable', name: 'Banco', reason: 'no_address' } as const;
const setup = (changes: Partial<CardSetup>): CardSetup => ({
  terminal: null,
  requireCardOutcome: true,
  cloudDevice: null,
  ...changes,
});

test.each<[string, Partial<CardSetup>, string]>([
  ['no terminal', {}, 'manual'],
  ['a ready terminal', { terminal: { kind: 'ready', name: 'Banco' } }, 'terminal'],
  ['a terminal that is switched off', { terminal: { ...withoutAddress, reason: 'disabled' } }, 'manual'],
  ['a terminal without an address', { terminal: withoutAddress }, 'blocked'],
  ['a terminal without an id', { terminal: { ...withoutAddress, reason: 'no_tid' } }, 'blocked'],
  ['one that nobody waits for', { terminal: withoutAddress, requireCardOutcome: false }, 'manual'],
  ['a device of the cloud', { terminal: withoutAddress, cloudDevice: { enabled: true } }, 'terminal'],
  ['a cloud device that is off', { terminal: withoutAddress, cloudDevice: { enabled: false } }, 'manual'],
])('with %s a card is charged so', (_setup, changes, kind) => {
  expect(cardRoute(setup(changes)).kind).toBe(kind);
});

test('a terminal that can’t be reached turns off the cards and nothing else', () => {
  const offers = methodAvailability(['cash', 'debit', 'card', 'checks'], setup({ terminal: withoutAddress }));
  const reason =
    'Il terminale «Banco» non ha un indirizzo: si mette dal gestionale, in Dispositivi › Terminali di pagamento.';
  expect(offers).toEqual([
    { method: 'cash', label: 'Contanti', reason: null },
    { method: 'debit', label: 'Bancomat', reason },
    { method: 'card', label: 'Carta di credito', reason },
    { method: 'checks', label: 'Assegno', reason: null },
  ]);
});
