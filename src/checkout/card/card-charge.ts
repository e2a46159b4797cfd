import type { CardPaymentOutcome, CardRefusal, CardTxRef } from '../../card/card-payment-outcome';
import { formatCents } from '../../domain/money/cents';
import type { CardStamp } from '../../domain/payments/checkout/record-payment-input';
import { clockTime } from '../../domain/time/clock-time';

/** What a charge comes to for the checkout: money to record, or something to read. */
export type CardCharge = ApprovedCharge | CardStop;

export interface ApprovedCharge {
  kind: 'approved';
  amountCents: number;
  stamp: CardStamp;
}

export interface CardStop {
  kind: 'stop';
  code: CardRefusal | 'aborted' | 'declined' | 'not_reached' | 'not_sent' | 'unknown' | 'unreachable';
  /** Null when nothing was begun. */
  cardTxId: string | null;
  title: string;
  body: string;
  canRetry: boolean;
}

type Texts = Pick<CardStop, 'body' | 'title'>;

const NOTHING_CHARGED: Record<Exclude<CardStop['code'], 'declined' | 'unknown'>, Texts> = {
  aborted: {
    title: 'Pagamento annullato',
    body: 'Annullato prima che partisse: non è stato addebitato niente.',
  },
  not_reached: {
    title: 'Il terminale non ha ricevuto l’importo',
    body: 'Il terminale non ha ricevuto l’importo: non è stato addebitato niente. Riprova o scegli un altro metodo di pagamento.',
  },
  unreachable: {
    title: 'Terminale non raggiungibile',
    body: 'Non è uscito niente verso il terminale e non è stato addebitato niente. Riprova, oppure procedi manualmente: l’incasso si registra e l’importo lo batti tu sul terminale.',
  },
  not_sent: {
    title: 'Richiesta non partita',
    body: 'Non è uscito niente verso il terminale: nessun addebito è stato fatto. Riprova, e se ricapita usa un altro modo di pagare.',
  },
  no_terminal_selected: {
    title: 'Nessun terminale',
    body: 'Questa cassa non ha un terminale carta scelto: lo scegli dalla schermata di sessione. Non è partito niente.',
  },
  terminal_busy: {
    title: 'Terminale occupato',
    body: 'Il terminale sta già lavorando su un’altra transazione: aspetta che finisca, poi ritenta. Non è partito niente.',
  },
  paid_before: {
    title: 'La carta di prima è passata',
    body: 'Il terminale ha appena confermato il pagamento di prima per questo conto, e non è partito niente di nuovo: guarda che cosa resta da pagare.',
  },
  amount_out_of_range: {
    title: 'Importo non trattabile',
    body: 'Il terminale non accetta questo importo. Non è partito niente: correggi la cifra e ritenta.',
  },
};

export const nothingCharged = (code: keyof typeof NOTHING_CHARGED, cardTxId: string | null = null): CardStop => ({
  kind: 'stop',
  code,
  cardTxId,
  ...NOTHING_CHARGED[code],
  canRetry: true,
});

/** The guest may have paid: another try could charge them twice. */
export function chargeInDoubt({ id, amountCents, startedAt }: CardTxRef, wasAborted = false): CardStop {
  const why = wasAborted
    ? 'Hai annullato dopo che la richiesta era già partita, e il terminale può averla presa in carico.'
    : 'Il terminale non ha detto com’è andata.';
  const charge = `${formatCents(amountCents)} delle ${clockTime(startedAt) || startedAt}`;
  return {
    kind: 'stop',
    code: 'unknown',
    cardTxId: id,
    title: 'Pagamento in sospeso',
    body: `${why} Nessun incasso è stato registrato. La transazione è di ${charge}: guarda lo scontrino del terminale — se è passata, appena l’esito è chiaro compare l’avviso «Carta non registrata» in alto: registra l’incasso da lì, non a mano. Non ritentare qui: sarebbe un secondo addebito.`,
    canRetry: false,
  };
}

export function chargeOf(outcome: CardPaymentOutcome): CardCharge {
  switch (outcome.kind) {
    case 'refused':
      return nothingCharged(outcome.reason);
    case 'approved':
      return { kind: 'approved', amountCents: outcome.tx.amountCents, stamp: stampOf(outcome.tx.id, outcome) };
    case 'declined': {
      const { declineReason: reason, resultCode, tx } = outcome;
      const body = reason
        ? `${reason}. Non è stato addebitato niente: puoi ritentare o chiedere un altro modo di pagare.`
        : `Il terminale ha risposto «${resultCode}» e non ha addebitato niente: puoi ritentare o chiedere un altro modo di pagare.`;
      return { kind: 'stop', code: 'declined', cardTxId: tx.id, title: 'Pagamento rifiutato', body, canRetry: true };
    }
    case 'aborted':
    case 'unreachable':
      return nothingCharged(outcome.kind, outcome.tx.id);
    case 'unknown':
      return chargeInDoubt(outcome.tx, ['aborted_after_send', 'aborted_after_ack'].includes(outcome.reason));
  }
}

export const stampOf = (
  cardTxId: string,
  { authCode, maskedPan, terminalId, stan, processorTxId }: Omit<CardStamp, 'cardTxId'>,
): CardStamp => ({ cardTxId, authCode, maskedPan, terminalId, stan, processorTxId });
