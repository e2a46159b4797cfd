import { expect, it } from 'vitest';
import {
  documentDestiny,
  documentDestinyBlocks,
  documentDestinyEmitsHere,
  documentDestinyText,
  type DocumentDestinyFacts,
} from './document-destiny';

/** A till that prints its own receipts. */
const OWN_PRINTER: DocumentDestinyFacts = {
  document: 'receipt',
  online: true,
  deliveryNote: false,
  provider: 'physical_printer',
  hasLocalFiscalPrinter: true,
  drivesSalePrinter: true,
  canBuildDocument: true,
  preBillPrinter: 'present',
};

it.each<[Partial<DocumentDestinyFacts>, string]>([
  [{}, 'Lo scontrino esce da questa cassa.'],
  [{ canBuildDocument: false }, 'Lo scontrino esce da questa cassa appena il server lo prepara.'],
  [{ drivesSalePrinter: false }, 'Lo scontrino esce dalla cassa che emette i documenti fiscali.'],
  [{ hasLocalFiscalPrinter: false, online: false }, 'Lo scontrino sarà emesso al ritorno della connessione.'],
  [
    { provider: 'acube_smart_receipt' },
    "Lo scontrino lo emette il servizio fiscale, con la data e l'ora in cui lo riceve.",
  ],
  [{ document: 'invoice', provider: null }, 'La fattura viene emessa e inviata allo SdI.'],
  [{ document: 'pre_bill' }, 'Il preconto non registra nessun incasso: è il foglio da portare al tavolo.'],
  [{ deliveryNote: true }, 'Nessuno scontrino: esce un preconto, e il DDT lo crea il server con il suo numero.'],
  [
    { deliveryNote: true, preBillPrinter: 'no_printer', online: false },
    'Nessuno scontrino: il DDT lo crea il server con il suo numero al ritorno della connessione. Il preconto non esce perché su questa cassa manca la sua stampante.',
  ],
])('%o: %s', (facts, text) => {
  const destiny = documentDestiny({ ...OWN_PRINTER, ...facts });
  expect(documentDestinyText(destiny)).toBe(text);
  expect(documentDestinyBlocks(destiny)).toBe(false);
  expect(documentDestinyEmitsHere(destiny)).toBe(text === 'Lo scontrino esce da questa cassa.');
});

it('lets nobody choose a receipt where none can be issued', () => {
  expect(documentDestinyBlocks(documentDestiny({ ...OWN_PRINTER, provider: null }))).toBe(true);
});
