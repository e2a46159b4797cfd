import { LEDGER_REASON_SERVER_UNCERTAIN } from '../../print/ledger/ledger-reasons';
import type { ReceiptActionResult } from '../../print/receipts/action-result';
import type { ReceiptOperations } from '../../print/receipts/receipt-operations';
import type { HubEntry } from '../../print/stack/hub-entry';
import { LOTTERY_REFUSED_QUESTION } from '../../print/texts/failed-reason-text';
import type { PosTextTone } from '../../ui/kit/text/pos-text';
import { formatEuro } from '../../ui/kit/text/euro';
import { discardRefundText } from './document-texts';
import type { RowActionName } from './row-actions';

interface ConfirmationLine {
  text: string;
  tone?: PosTextTone;
}

interface Confirmation {
  /** `what` is the document with its amount. */
  title(what: string): string;
  lines(entry: HubEntry): (ConfirmationLine | false | null)[];
  run(receipts: ReceiptOperations, id: string, reason: string | null): Promise<ReceiptActionResult>;
}

export type ConfirmedAction = Exclude<RowActionName, 'urgent' | 'record'>;

export const CONFIRMATIONS: Record<ConfirmedAction, Confirmation> = {
  print: {
    title: (what) => `Stampo ${what}?`,
    lines: ({ error }) => [
      { text: 'Prima chiedo a Brimel se è già uscito: in quel caso non stampo niente.' },
      error === LEDGER_REASON_SERVER_UNCERTAIN && {
        text: 'L’esito su una RT è incerto: guarda la carta prima. Se è uscito, usa «Registra come stampato».',
        tone: 'danger',
      },
    ],
    run: (receipts, id) => receipts.printNow(id),
  },
  lottery: {
    title: (what) => `Ristampo ${what} senza codice lotteria?`,
    lines: () => [
      { text: LOTTERY_REFUSED_QUESTION },
      { text: 'Il codice resta salvato sul pagamento.', tone: 'muted' },
    ],
    run: (receipts, id) => receipts.reprintWithoutLottery(id),
  },
  reroute: {
    title: (what) => `Passo ${what} all’hub?`,
    lines: () => [{ text: 'Lo tolgo dalla coda di questa cassa e lo stampa la RT dell’hub. Da qui non uscirà più.' }],
    run: (receipts, id) => receipts.reroute([id]),
  },
  discard: {
    title: (what) => `Scarto ${what}?`,
    lines(entry) {
      if (entry.kind === 'void') {
        return [{ text: 'L’annullo non uscirà più: la vendita resta emessa e valida.' }];
      }
      const refund = discardRefundText(entry);
      return [
        {
          text: 'La vendita non c’è stata: lo scontrino non uscirà più, l’incasso si annulla e l’ordine torna da pagare.',
        },
        refund !== null && { text: refund, tone: 'danger' },
      ];
    },
    run: (receipts, id, reason) => receipts.discard(id, reason),
  },
};

export function documentPhrase({ kind, amountCents }: Pick<HubEntry, 'kind' | 'amountCents'>): string {
  const amount = amountCents === null ? '' : ` da ${formatEuro(amountCents)}`;
  return `${kind === 'void' ? 'l’annullo' : 'lo scontrino'}${amount}`;
}
