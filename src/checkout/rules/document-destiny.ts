import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import type { ReceiptProvider } from '../../store/catalogue/records';

/** Whether the sheet that goes with a delivery note has a printer on this till. */
export type PreBillPrinter = 'present' | 'no_printer' | 'no_department' | 'unknown';

export interface DocumentDestinyFacts {
  document: CheckoutDocument;
  /** The till has reached the cloud lately. */
  online: boolean;
  /** Goods that leave with a delivery note instead of a receipt. */
  deliveryNote: boolean;
  provider: ReceiptProvider | null;
  /** The location has a fiscal printer that can be used. */
  hasLocalFiscalPrinter: boolean;
  /** This till may print its own receipts on one of them. */
  drivesSalePrinter: boolean;
  /** This till knows what is left to pay at each VAT rate. */
  canBuildDocument: boolean;
  preBillPrinter: PreBillPrinter;
}

interface DeliveryNoteDestiny {
  kind: 'nothing';
  deliveryNote: true;
  online: boolean;
  /** Why no pre-bill goes with it. */
  preBill?: Exclude<PreBillPrinter, 'present'>;
}

/** Where the document of a payment is made. */
export type DocumentDestiny =
  | { kind: 'nothing'; deliveryNote?: undefined }
  | DeliveryNoteDestiny
  | { kind: 'no_provider' | 'prints_here' }
  | { kind: 'invoice_issued' | 'queued_to_provider' | 'prints_here_later' | 'queued_to_hub'; online: boolean };

export function documentDestiny(facts: DocumentDestinyFacts): DocumentDestiny {
  const { document, online, provider, preBillPrinter } = facts;
  if (facts.deliveryNote) {
    const missing = preBillPrinter === 'present' ? {} : { preBill: preBillPrinter };
    return { kind: 'nothing', deliveryNote: true, online, ...missing };
  }
  if (document === 'pre_bill') return { kind: 'nothing' };
  if (document === 'invoice') return { kind: 'invoice_issued', online };
  if (provider === null) return { kind: 'no_provider' };
  if (provider === 'acube_smart_receipt') return { kind: 'queued_to_provider', online };
  if (!facts.hasLocalFiscalPrinter || !facts.drivesSalePrinter) return { kind: 'queued_to_hub', online };
  return facts.canBuildDocument ? { kind: 'prints_here' } : { kind: 'prints_here_later', online };
}

const SAME_TEXT = {
  nothing: 'Il preconto non registra nessun incasso: è il foglio da portare al tavolo.',
  no_provider: 'Questa sede non ha un canale di emissione configurato: il documento non si può scegliere.',
  prints_here: 'Lo scontrino esce da questa cassa.',
};

const ONLINE_TEXT = {
  prints_here_later: 'Lo scontrino esce da questa cassa appena il server lo prepara.',
  queued_to_hub: 'Lo scontrino esce dalla cassa che emette i documenti fiscali.',
  queued_to_provider: "Lo scontrino lo emette il servizio fiscale, con la data e l'ora in cui lo riceve.",
  invoice_issued: 'La fattura viene emessa e inviata allo SdI.',
};

const OFFLINE_TEXT: typeof ONLINE_TEXT = {
  prints_here_later: 'Lo scontrino uscirà da questa cassa al ritorno della connessione.',
  queued_to_hub: 'Lo scontrino sarà emesso al ritorno della connessione.',
  queued_to_provider: "Lo scontrino sarà emesso al ritorno della connessione, con la data e l'ora di quel momento.",
  invoice_issued: 'La fattura sarà emessa al ritorno della connessione, con numero e data di quel momento.',
};

const NO_PRE_BILL_TEXT = {
  no_printer: ' Il preconto non esce perché su questa cassa manca la sua stampante.',
  no_department: ' Il preconto non esce perché questa sede non ha il reparto «Preconto».',
  unknown: '',
};

export function documentDestinyText(destiny: DocumentDestiny): string {
  if ('deliveryNote' in destiny && destiny.deliveryNote) return deliveryNoteText(destiny);
  if ('online' in destiny) return (destiny.online ? ONLINE_TEXT : OFFLINE_TEXT)[destiny.kind];
  return SAME_TEXT[destiny.kind];
}

function deliveryNoteText({ online, preBill }: DeliveryNoteDestiny): string {
  const note = `il DDT lo crea il server con il suo numero${online ? '' : ' al ritorno della connessione'}.`;
  return preBill
    ? `Nessuno scontrino: ${note}${NO_PRE_BILL_TEXT[preBill]}`
    : `Nessuno scontrino: esce un preconto, e ${note}`;
}

export const documentDestinyBlocks = ({ kind }: DocumentDestiny): boolean => kind === 'no_provider';

export const documentDestinyEmitsHere = ({ kind }: DocumentDestiny): boolean => kind === 'prints_here';
