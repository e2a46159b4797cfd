import { expect, it } from 'vitest';
import { deviceLabelOf } from './device-label';
import { terminalInUsePrompt } from './in-use-prompt';

const holder = { deviceLabel: null, claimedAt: null, lastUsedAt: null, fiscalHub: false };
const asked = (twist: object, at = '2026-03-10T09:00:00Z', timeZone = 'Europe/Rome') =>
  terminalInUsePrompt({
    terminalName: 'Cassa bar',
    holder: { ...holder, ...twist },
    timeZone,
    now: Date.parse(at),
    canTransferHub: false,
  });

it.each([
  ['2026-03-10T08:59:30Z', 'oggi alle 09:59, meno di un minuto fa'],
  ['2026-03-10T09:05:00Z', 'oggi alle 10:05, meno di un minuto fa'],
  ['2026-03-10T07:59:00Z', 'oggi alle 08:59, 1 ora fa'],
  ['2026-03-09T23:10:00Z', 'oggi alle 00:10, 9 ore fa'],
  ['2026-03-09T08:00:00Z', 'ieri alle 09:00, 1 giorno fa'],
  ['2026-03-07T22:30:00Z', 'il 07/03 alle 23:30, 2 giorni fa'],
])('tells a last use at %s as "%s" by the clocks of the location', (lastUsedAt, text) => {
  expect(asked({ lastUsedAt, claimedAt: '2026-01-01T00:00:00Z' }).lastUsed).toBe(`Ultimo utilizzo: ${text}`);
});

it('asks also about a device, a time or a zone that it knows nothing of', () => {
  expect(asked({ claimedAt: 'soon' })).toMatchObject({ device: 'un altro dispositivo', lastUsed: null });
  const lastUsedAt = '2026-01-01T08:55:00Z';
  expect(asked({ lastUsedAt }, '2026-01-01T09:00:00Z', 'Europe/Genova').lastUsed).toMatch(
    'oggi alle 09:55, 5 minuti fa',
  );
});

it.each([
  [{ manufacturer: ' Acme ', brand: '', model: 'acme T2' }, 'acme T2'],
  [{ manufacturer: '', brand: 'Acme', model: 'X1' }, 'Acme X1'],
  [{ manufacturer: null, brand: null, model: 'Browser' }, 'Browser'],
  [{ manufacturer: 'Acme', brand: 'Other', model: null }, 'Acme'],
  [{ manufacturer: null, brand: '', model: ' ' }, 'Android'],
])('calls the device %j %s', (facts, label) => {
  expect(deviceLabelOf(facts)).toBe(label);
});
