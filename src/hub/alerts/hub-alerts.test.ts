import { expect, test } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import { isKnownPrinter } from '../../store/settings/printer-certificates';
import type { HubJob } from './hub-alert-facts';
import {
  closureDueAlerts,
  clockSkewAlert,
  computeHubAlerts,
  unreachableRtNames,
  type HubAlertInput,
} from './hub-alerts';
import { readFiscalAlerts, type AlertingHub } from './read-fiscal-alerts';

const at = (hour: number, minute: number) => new Date(Date.UTC(2026, 2, 7, hour - 1, minute)).toISOString();
const job = (id: string, jobAt: string, amountCents: number | null = 1250): HubJob => ({
  id,
  kind: 'receipt',
  amountCents,
  jobAt,
});

const QUIET: HubAlertInput = {
  now: new Date('2026-03-07T13:00+01:00'),
  needsCheck: [],
  fiscalWaiting: 0,
  fiscalUnreachable: false,
  queuePaused: false,
  notRecorded: [],
  reportsAwaitingUser: 0,
  tooOld: [],
  jobWindowMinutes: 120,
  notFiscalHub: [],
};
const rtSetting = (outcome: NonNullable<HubAlertInput['rtSettings']>[number]['outcome'], printerName = 'Cassa') => ({
  printerName,
  outcome,
  detail: null,
  at: at(9, 5),
});

test('a till on which everything is wrong says so in the order of urgency', () => {
  const alerts = computeHubAlerts({
    ...QUIET,
    needsCheck: [job('r0', '2026-03-06T10:15+01:00'), job('r1', at(10, 15)), job('r2', '', null)],
    clockSkewMs: -150_000,
    decisions: [job('r3', at(10, 15))],
    unreachableRts: ['Cassa', 'Bar', 'Sala'],
    fiscalWaiting: 1,
    fiscalUnreachable: true,
    notRecorded: [
      { refusal: null, awaitingUser: false },
      { refusal: 'matricola sconosciuta', awaitingUser: false },
    ],
    reportsAwaitingUser: 2,
    tooOld: [job('r4', at(11, 0)), job('r5', at(9, 5))],
    notFiscalHub: [job('r6', at(8, 0))],
    digitalCopyMissing: [{ kind: 'void', fiscalNumber: '12', failedAt: at(12, 30), reason: 'RT spenta' }],
    rtSettings: [
      rtSetting('reapplied'),
      rtSetting('unread', 'Bar'),
      rtSetting('unread'),
      rtSetting('kept'),
      rtSetting('not_applied'),
      rtSetting('refused'),
    ],
  });
  expect(alerts.map(({ kind, tone, text, entryId }) => [kind, tone, text, entryId].filter(Boolean))).toEqual([
    ['needs_check', 'danger', 'Scontrino €12,50 · 6/3 10:15', 'r0'],
    ['needs_check', 'danger', 'Scontrino €12,50 · 10:15', 'r1'],
    ['needs_check', 'danger', 'Scontrino · —', 'r2'],
    [
      'clock_skew',
      'danger',
      '⚠️ L’orologio della cassa è sbagliato di 3 minuti (indietro): correggi data e ora del dispositivo',
    ],
    ['decisions', 'danger', '⚠️ 1 scontrino aspetta una decisione: Hub › Documenti'],
    ['fiscal_unreachable', 'danger', '⚠️ Cassa, Bar e Sala non raggiungibili · 1 documento in attesa'],
    ['not_recorded', 'danger', '⚠️ 1 documento fiscale non risalirà a Brimel — matricola sconosciuta'],
    [
      'reports_waiting_user',
      'danger',
      '⚠️ 2 resoconti fiscali aspettano un cassiere: ripartono al primo accesso di un utente abilitato.',
    ],
    ['too_old', 'danger', '⚠️ 2 documenti non stampati perché più vecchi di 2 ore · il più vecchio delle 09:05'],
    [
      'not_fiscal_hub',
      'danger',
      '⚠️ 1 documento non stampato qui: questa cassa non è l’hub fiscale — su admin.dev.brimel.test, sede, scegli quale cassa lo è · delle 08:00',
    ],
    [
      'digital_copy_missing',
      'danger',
      '⚠️ Copia digitale non recuperata per l’annullo n. 12 delle 12:30 (RT spenta): il cliente non ha né la carta né la copia.',
    ],
    ['rt_setting_refused', 'danger', '⚠️ Scontrino digitale spento su «Cassa» e la RT non accetta di riaccenderlo: '],
    [
      'rt_setting_not_applied',
      'danger',
      '⚠️ Scontrino digitale: «Cassa» non ha accettato il cambio fatto in Dispositivi (): la cassa riprova fra qualche minuto.',
    ],
    [
      'rt_setting_kept',
      'danger',
      '⚠️ Scontrino digitale acceso sulla RT «Cassa» ma spento in Brimel: la cassa non la rimette su carta da sola e intanto ne raccoglie le copie. Si decide da Dispositivi, sull’amministrazione (admin.dev.brimel.test).',
    ],
    [
      'rt_setting_unread',
      'danger',
      '⚠️ Scontrino digitale non verificato su 2 RT («Bar», «Cassa»): la cassa ne raccoglie comunque le copie e riprova a leggerlo fra qualche minuto.',
    ],
    ['rt_setting_reapplied', 'muted', 'Scontrino digitale riacceso su «Cassa» alle 09:05: la RT non l’aveva più.'],
  ]);
});

test.each<[string, Partial<HubAlertInput>, string[]]>([
  ['nothing', {}, []],
  ['a paused queue', { fiscalWaiting: 2, fiscalUnreachable: true, queuePaused: true }, []],
  [
    'a paused queue and a silent printer',
    { fiscalWaiting: 2, fiscalUnreachable: true, queuePaused: true, unreachableRts: ['Bar'] },
    ['⚠️ «Bar» non risponde: controlla che sia accesa e collegata alla rete'],
  ],
  [
    'a queue that no printer serves',
    { fiscalWaiting: 2, fiscalUnreachable: true },
    ['⚠️ Nessuna RT risponde — 2 documenti fiscali in attesa: partono da soli appena una RT torna raggiungibile.'],
  ],
  [
    'documents on their way to the cloud',
    { notRecorded: [false, true].map((awaitingUser) => ({ refusal: null, awaitingUser })) },
    ['1 documento fiscale non è ancora registrato su Brimel: risale appena la cassa torna in linea.'],
  ],
  ['documents that wait for somebody', { notRecorded: [{ refusal: null, awaitingUser: true }] }, []],
])('%s', (_, input, texts) => {
  expect(computeHubAlerts({ ...QUIET, ...input }).map(({ text }) => text)).toEqual(texts);
});

test('a clock may be two minutes off, either way', () => {
  expect([null, 120_000, -120_000].map(clockSkewAlert)).toEqual([null, null, null]);
  expect(clockSkewAlert(120_001)?.text).toContain('di 2 minuti (avanti)');
});

test('only printers that are in use and were found silent are named', () => {
  const printers = ['Bar', 'Cassa', 'Sala', 'Vecchia'].map((name) => ({ id: name, name, enabled: name !== 'Vecchia' }));
  const reading = (printerId: string, reachable: boolean, time: string | null = at(9, 0)) => ({
    printerId,
    reachable,
    at: time,
  });
  const readings = [reading('Vecchia', false), reading('Sala', false), reading('Cassa', true), reading('Bar', false)];
  expect(unreachableRtNames(printers, readings)).toEqual(['Bar', 'Sala']);
  expect(unreachableRtNames(printers, [reading('Bar', false, null)])).toEqual([]);
});

test('people hear in the morning which printer will want its closure at dinner', () => {
  const printers = [{ id: 'rt', name: 'Banco', enabled: true }];
  const told = (now: string, closureDueAt: string | null) =>
    closureDueAlerts(printers, [{ printerId: 'rt', closureDueAt }], new Date(now)).map(({ text }) => text);
  const dinner = '2026-03-06T19:40:00.000Z';
  expect(told('2026-03-06T08:00:00.000Z', dinner)).toEqual([expect.stringContaining('alle 20:40 smette di stampare')]);
  // Past midnight the guests of that evening are still there.
  const quiet = ['2026-03-05T21:00:00.000Z', '2026-03-05T23:30:00.000Z', '2026-03-06T20:00:00.000Z'];
  expect(quiet.flatMap((now) => told(now, dinner))).toEqual([]);
  // The first receipt after a closure at midnight: there will be another closure before this one is due.
  expect(told('2026-03-06T08:00:00.000Z', '2026-03-06T23:10:00.000Z')).toEqual([]);
  expect(told('2026-03-06T08:00:00.000Z', null)).toEqual([]);
});

test('every page hears of receipts to decide on, and of silent printers only where the till has some', () => {
  const db = openTillDb(':memory:');
  const kinds = (fiscalPrinters: AlertingHub['fiscalPrinters']) =>
    readFiscalAlerts({
      readClockSkewMs: () => null,
      getHubDeps: () => ({
        db,
        ledger: {
          failed: () =>
            ['previous_day', 'server_uncertain', 'lottery_refused'].map((error) => ({ ...job(error, ''), error })),
        },
        queue: { snapshot: () => ({ paused: false, fiscal: { waiting: 1, unreachable: true } }) },
        fiscalPrinters,
        printerReadings: () => [{ printerId: 'rt', reachable: false, at: at(9, 0) }],
        fiscalTrouble: () => null,
      }),
    }).map(({ kind, text }) => `${kind} ${/Banco|\d/.exec(text)}`);
  expect(kinds([{ id: 'rt', name: 'Banco', enabled: true }])).toEqual(['decisions 2', 'fiscal_unreachable Banco']);
  expect(kinds([])).toEqual(['decisions 2']);

  // One that may be another printer isn't looked for at the plug.
  isKnownPrinter(db, 'rt', 'di sempre');
  isKnownPrinter(db, 'rt', 'di un’altra');
  expect(kinds([{ id: 'rt', name: 'Banco', enabled: true }])).toEqual(['decisions 2', 'rt_unconfirmed Banco']);
});
