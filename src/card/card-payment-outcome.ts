import { log } from '../platform/log';
import { onceDiskIsWell } from '../store/db/once-disk-is-well';
import type { CardTx, UnknownReason } from './ledger/card-tx';

export type CardTxRef = Pick<CardTx, 'amountCents' | 'id' | 'startedAt'>;

export const cardTxRef = ({ id, amountCents, startedAt }: CardTx): CardTxRef => ({ id, amountCents, startedAt });

export type CardRefusal =
  | 'amount_out_of_range'
  | 'no_terminal_selected'
  /** The guest has paid for the order after all: whoever takes more looks at the bill first. */
  | 'paid_before'
  | 'terminal_busy';

const GIVEN_UP: readonly (string | null)[] = ['paid_before', 'terminal_busy'] satisfies CardRefusal[];

/** Why a charge was given up before it was sent, as its abort has noted it; null when something else stopped it. */
export const refusalOf = ({ declineReason }: CardTx): CardPaymentOutcome | null =>
  GIVEN_UP.includes(declineReason) ? { kind: 'refused', reason: declineReason as CardRefusal } : null;

/** How the charge of a card ended, whichever way it went to the terminal. */
export type CardPaymentOutcome =
  /** Nothing was begun. */
  | { kind: 'refused'; reason: CardRefusal }
  | ({
      kind: 'approved';
      tx: CardTxRef;
      /** Empty when unknown, here and below. */
      resultCode: string;
    } & Pick<CardTx, 'authCode' | 'maskedPan' | 'processorTxId' | 'stan' | 'terminalId'>)
  | { kind: 'declined'; tx: CardTxRef; resultCode: string; declineReason: string | null }
  | { kind: 'aborted'; tx: CardTxRef }
  /** Nothing was charged. */
  | { kind: 'unreachable'; tx: CardTxRef; cause?: 'cloud_not_reached' }
  /** The guest may have paid. */
  | { kind: 'unknown'; tx: CardTxRef; reason: UnknownReason };

export interface CardChargeRequest {
  /** Null for a test charge. */
  orderId: string | null;
  amountCents: number;
  printText?: string;
  /** The payment already recorded for this charge. */
  paymentId?: string | null;
  onState?: (stage: CardStage) => void;
  /** Ends the waiting, never the payment on the terminal. */
  signal?: AbortSignal;
}

export type CardStage =
  | 'awaiting_result'
  | 'preparing'
  | 'sent'
  /** The disk won't have what became of it. */
  | 'storing';

/** A charge goes on whatever becomes of those who watch it. */
export function tellStage({ onState }: CardChargeRequest, stage: CardStage): void {
  try {
    onState?.(stage);
  } catch (error) {
    log.error('carta: avanzamento non mostrato', { stage }, error);
  }
}

/** What has happened at the terminal is written down, however long the disk takes. */
export const noteCharge = <Result>(request: CardChargeRequest, note: () => Result): Promise<Result> =>
  onceDiskIsWell(note, () => tellStage(request, 'storing'));
