import { expect, it } from 'vitest';
import type { AssetHistoryEntry, AssetPlacement } from '../../../api/operations/works/assets';
import { assetCardState, placementText } from './asset-card-state';
import { historyLine } from './history-line';

const NOTHING = { date: '2026-03-05T23:30:00.000Z', workNumber: null, workTitle: ' ', title: null, subtitle: ' ' };

it.each<[Partial<AssetHistoryEntry> & Pick<AssetHistoryEntry, 'kind'>, string, string | null]>([
  [{ kind: 'PLACEMENT' }, 'Portato in sede', null],
  [{ kind: 'PLACEMENT', title: 'Bar Sport', workTitle: 'Ritiro' }, 'Portato in Bar Sport', 'con Ritiro'],
  [{ kind: 'DOWNTIME', title: 'Perde', subtitle: 'x' }, 'Fuori servizio: Perde', null],
  [{ kind: 'TASK', subtitle: 'Lavaggio' }, 'Compito', 'Lavaggio'],
  [{ kind: 'TASK', workTitle: 'Pulire la spina' }, 'Pulire la spina', null],
  [{ kind: 'WORK' }, 'Intervento', null],
  [{ kind: 'WORK', workNumber: 7, title: 'Filtro', subtitle: '2 pz' }, 'Intervento n. 7', 'Filtro · 2 pz'],
  [{ kind: 'REPORT', title: 'Gocciola' }, 'Segnalazione: «Gocciola»', null],
  // The cloud learns new kinds before the tills do.
  [{ kind: 'REVISION' as 'TASK', title: 'Revisione', subtitle: 'Superata' }, 'Revisione', 'Superata'],
])('tells what happened to an asset', (entry, title, detail) => {
  expect(historyLine({ ...NOTHING, ...entry }, 'Europe/Rome')).toEqual({ title, detail, day: '6 mar' });
});

it('says where an asset stands, as far as anybody knows', () => {
  const somewhere: AssetPlacement = {
    kind: 'CUSTOMER',
    placedOn: '2026-03-06',
    street: null,
    houseNumber: null,
    city: null,
    customer: null,
  };
  const mario = { id: 'mario', companyName: ' ', firstName: 'Mario', lastName: null };
  expect([null, somewhere, { ...somewhere, customer: mario, city: 'Genova' }].map(placementText)).toEqual([
    'Non ancora collocato',
    'Un punto sulla mappa',
    'Mario, Genova',
  ]);
});

it('shows what the device holds when the cloud says nothing, but not when it says no', () => {
  const known = { code: 'SPI-001', name: null };
  const failed = { status: 'error', error: new TypeError('Network request failed') } as const;
  const gone = { status: 'ready', data: null, refreshing: false } as const;
  expect([
    assetCardState(failed, known),
    assetCardState(failed, null),
    assetCardState(gone, known),
    assetCardState(null, null),
  ]).toMatchObject([{ kind: 'short', code: 'SPI-001' }, { kind: 'failed' }, { kind: 'failed' }, { kind: 'short' }]);
});
