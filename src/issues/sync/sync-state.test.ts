import { expect, it } from 'vitest';
import type { SyncStatus } from '../../sync/engine/sync-status';
import { fullHeadline, syncFacts, syncStateOf, syncSummary, type HandheldLink } from './sync-state';

const status = (facts: Partial<SyncStatus> = {}): SyncStatus => ({
  online: false,
  contacted: false,
  pending: 0,
  flagged: 0,
  lastAttemptAt: null,
  lastError: null,
  ...facts,
});

const alone: HandheldLink = { state: 'none', tillName: 'Cassa sala' };

it.each<[SyncStatus, HandheldLink | null, state: string, headline: string, facts: string, summary: string]>([
  [status(), null, 'ok', 'Tutto sincronizzato', 'niente da inviare · coda vuota · segnalati: 0', 'Sincronizzato'],
  [
    status({ contacted: true }),
    null,
    'offline',
    'Sei offline: il server non risponde',
    'offline · coda vuota · segnalati: 0',
    'Offline',
  ],
  [
    status({ online: true, pending: 1 }),
    null,
    'working',
    '1 gesto da mandare',
    'in linea · 1 in coda · segnalati: 0',
    '1 da inviare',
  ],
  [
    status({ online: true, pending: 1, lastError: 'refused', lastAttemptAt: 'never' }),
    null,
    'stuck',
    'ultimo invio non riuscito',
    'in linea · 1 in coda · segnalati: 0',
    'Serve una mano',
  ],
  [
    status({ online: true, lastError: 'refused' }),
    null,
    'ok',
    'Tutto sincronizzato',
    'in linea · coda vuota · segnalati: 0',
    'Sincronizzato',
  ],
  [
    status({ online: true, pending: 2, flagged: 3 }),
    null,
    'stuck',
    '3 gesti fermi: serve una mano',
    'in linea · 2 in coda · segnalati: 3',
    'Serve una mano',
  ],
  [
    status({ pending: 2 }),
    alone,
    'stuck',
    'Nessun collegamento, Il palmare non riesce a comunicare con la cassa, stampa non riuscita',
    'offline · 2 in coda · segnalati: 0',
    '2 da inviare',
  ],
  [
    status(),
    alone,
    'offline',
    'Nessun collegamento, Sei offline: il server non risponde',
    'niente da inviare · coda vuota · segnalati: 0',
    'Offline',
  ],
  [
    status({ contacted: true }),
    { ...alone, state: 'mother' },
    'ok',
    'Collegato a Cassa sala, Tutto sincronizzato',
    'coda vuota · segnalati: 0',
    'Sincronizzato',
  ],
  [
    status({ online: true }),
    { ...alone, state: 'mother' },
    'ok',
    'Collegato a Cassa sala, Tutto sincronizzato',
    'in linea · coda vuota · segnalati: 0',
    'Sincronizzato',
  ],
])('says of %o how it stands with the cloud', (given, link, state, headline, facts, summary) => {
  expect([
    syncStateOf(given, link),
    fullHeadline(given, link),
    syncFacts(given, link),
    syncSummary(given, link).label,
  ]).toEqual([state, headline, facts, summary]);
});
