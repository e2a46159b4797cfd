import { expect, it } from 'vitest';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { cardActionLabel, cardLines, cardTitle } from './card-texts';
import { contractWebPath, savedNotice } from './office-paths';

const phone = openPhoneWithCloud();
await phone.pull();

it('tells of each part of a work what there is', () => {
  const workId = 'int-spine';
  for (const assetId of ['fri-001', 'spi-004']) {
    phone.gestures.recordScan({ workId, assetId, kind: 'WORK', method: 'QR', fix: null });
  }
  const work = phone.onPhone(workId);
  const customer = { displayName: 'Circolo Nautico', phone: '010 1' } as WorkCustomerItem;
  const lines = (id: Parameters<typeof cardLines>[0], changes = {}) =>
    cardLines(id, { work: { ...work, contacts: [], ...changes }, customer, timeZone: 'Europe/Rome' });

  expect(cardTitle('assets', work)).toBe('Beni · 1 di 3');
  expect(lines('assets')).toEqual(['SPI-003 · Da scansionare', 'SPI-004 · Letto, mancano risposte', 'FRI-001 · Fatto']);
  expect(lines('customer')).toEqual(['Circolo Nautico', '010 1']);
  expect(lines('customer', { contacts: [{ phone: '010 2' }] })).toEqual(['Circolo Nautico', '010 2']);
  expect([...lines('hours'), ...lines('notes'), ...lines('signature')]).toEqual([
    'Da compilare',
    'Facoltative',
    'Facoltativa',
  ]);
  const segments = [
    { startAt: '2026-03-07T07:00:00Z', endAt: '2026-03-07T08:00:00Z' },
    { startAt: '2026-03-07T09:00:00Z', endAt: '2026-03-07T09:30:00Z' },
  ];
  expect(lines('hours', { segments, totalSeconds: 5400 })).toEqual(['7 mar 08:00 – 09:00, 10:00 – 10:30 · 1 h 30 min']);
});

it('names what a card’s button does', () => {
  const label = (action: Parameters<typeof cardActionLabel>[0]['action'], filled: boolean) =>
    cardActionLabel({ action, filled });
  expect([label('assets', true), label('services', true), label('photos', false)]).toEqual([
    'Scansiona',
    'Modifica',
    'Aggiungi',
  ]);
  expect([label('web', true), label('customer', false), label(null, true)]).toEqual([
    'Contratto',
    'Completa',
    undefined,
  ]);
});

it('leads to the back office whatever an id looks like', () => {
  const path = contractWebPath({ businessId: 'a/b', locationId: 'porto' }, 'c?d');
  expect(path).toBe('/b/a%2Fb/l/porto/work/contracts/c%3Fd?edit=1');
  expect([path, '/b/1/customers/2', '/b/1/l/2/work/3'].map(savedNotice)).toEqual([
    'Contratto salvato',
    'Dati del cliente salvati',
    'Intervento salvato',
  ]);
});
