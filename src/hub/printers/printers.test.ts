import { expect, it } from 'vitest';
import type { PrinterReading } from '../../print/fiscal/printers/printer-readings';
import type { RtInfo } from '../../printers/fiscal/readings/records';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { rtFacts, ticketPrinterFacts } from './printer-facts';
import { fiscalReportReason, rtCommandReason } from './rt-command-reason';
import { rtInfoRows } from './rt-info-rows';

const RT = {
  id: 'rt',
  name: 'Banco',
  connectionType: 'network',
  enabled: true,
  vendor: 'Epson',
  ip: '10.0.0.5',
  vatMapping: '{"1000":2}',
} as CatalogFiscalPrinter;
const AT = '2026-03-07T09:05+01:00';

it.each<[last: Partial<PrinterReading> | null, told: string]>([
  [null, 'nessuna lettura da questa cassa'],
  [{ health: null, at: null }, 'nessuna lettura da questa cassa'],
  [{ health: 'no_paper', at: null }, 'carta finita · mai letto'],
  [{ health: null, at: AT }, 'fuori servizio · letto alle 09:05'],
  [{ health: 'paper_low', detail: 'rotolo 2', at: AT }, 'carta in esaurimento (rotolo 2) · letto alle 09:05'],
])('says how a printer is: %j', (last, told) => {
  const old = { printerId: 'rt', reachable: true, health: 'ok', detail: null, at: AT } as const;
  const hub = { printerReadings: () => (last ? [old, { ...old, ...last }] : []) };
  expect(rtFacts(hub, RT).meta).toBe(`Epson · 10.0.0.5 · ${told}`);
  expect(rtFacts(hub, { ...RT, vendor: null, ip: ' ' }).meta).toMatch(/^vendor non impostato · /);
  const ticketPrinter = { id: 'rt', name: 'Cucina', connectionType: 'ip', address: null } as const;
  expect(ticketPrinterFacts(hub, ticketPrinter).meta).toBe(`ESC/POS · senza indirizzo · ${told}`);
});

it('says first who may close the day, and then what holds the printer up', () => {
  const off = { ...RT, enabled: false };
  expect(fiscalReportReason({ canCloseFiscalDay: false, busy: true, printer: off })).toMatch(/titolare e manager/);
  expect(fiscalReportReason({ canCloseFiscalDay: true, busy: true, printer: off })).toBe('un comando è in corso');
  expect(rtCommandReason({ busy: false, printer: off })).toBe('questa stampante è disattivata');
  expect(rtCommandReason({ busy: false, printer: { ...RT, vendor: null } })).toMatch(/non dichiara la marca/);
  expect(rtCommandReason({ busy: false, printer: RT })).toBeNull();
});

it('shows what a printer says of itself, and what it should have said', () => {
  const silent = { readAt: AT, unreadable: [] as string[] } as RtInfo;
  expect(rtInfoRows(silent, 'epson')).toEqual([{ label: 'Letto alle', value: '09:05' }]);
  const info: RtInfo = {
    ...silent,
    unreadable: ['firmware', 'dayOpen'],
    dayOpen: false,
    rtDateTime: '2026-03-07T21:40:00',
    lastZDate: '06032026',
    lastDocumentNumber: 0,
    dailyTotalCents: 123_450,
    dailyDocumentCount: 12,
    certificateExpiry: 'mai',
    departments: [{ department: 2, vatBasisPoints: 550 }],
    ereceipt: { enabled: true, pending: 0, rejected: 1 },
  };
  expect(rtInfoRows(info, 'custom').map(({ label, value, note }) => [label, value, note].filter(Boolean))).toEqual([
    ['Firmware', 'non letto'],
    ['Data e ora della RT', '07/03/2026 21:40'],
    ['Giornata fiscale', 'chiusa'],
    ['Ultima chiusura (Z) del', '06/03/2026'],
    ['Ultimo documento n.', '0'],
    ['Totale di oggi', '€1234,50', 'lordo, resi e annulli non sottratti'],
    ['Documenti di oggi', '12', 'solo scontrini'],
    ['Scadenza certificato', 'mai'],
    ['Reparto 2', 'IVA 5,5%'],
    ['Scontrino digitale', 'attivo · 0 da inviare · 1 rifiutato'],
    ['Letto alle', '09:05'],
  ]);
  expect(rtInfoRows({ ...silent, unreadable: ['departments'] }, null)[0]).toEqual({
    label: 'Reparti e IVA',
    value: 'non letto',
  });
});
