import { executeGraphql } from '../../api/execute-graphql';
import {
  PosCardCloudRequestDocument,
  PosRequestCardCloudPaymentDocument,
  type CloudCardView,
  type RequestCardCloudPaymentInput,
} from '../../api/operations/payments/cards';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { houseNow } from '../../store/server-clock';
import { settle, type SettleVerdict, type TerminalOutcome } from '../ledger/card-tx-moves';
import { waitCloudOutcome } from './outcome-news';

/** The way to the cloud, which has the amount brought to the terminal, and the clock. */
export interface CardCloudDeps {
  request(input: RequestCardCloudPaymentInput): Promise<CloudCardView>;
  /** Null when the cloud knows no such request. */
  status(clientRequestId: string, locationId: string): Promise<CloudCardView | null>;
  outcomes: { wait(clientRequestId: string, ms: number): Promise<void> };
  now(): number;
}

export const defaultCardCloudDeps: CardCloudDeps = {
  request: async (input) =>
    (await executeGraphql(PosRequestCardCloudPaymentDocument, { input })).requestCardCloudPayment,
  status: async (clientRequestId, locationId) =>
    (await executeGraphql(PosCardCloudRequestDocument, { clientRequestId, locationId })).cardCloudRequest,
  outcomes: { wait: waitCloudOutcome },
  now: () => houseNow().getTime(),
};

/** The longest that a guest at the terminal is waited for. */
export const CLOUD_CARD_DEADLINE_MS = 210_000;
/** The longest between two questions how a charge stands. */
export const CLOUD_CARD_POLL_MS = 10_000;

/** Marks a declined charge whose amount never came to the terminal. */
export const NOT_REACHED = 'NOT_REACHED';

const FINAL_STATUSES = new Map<string, (view: CloudCardView) => TerminalOutcome>([
  [
    'approved',
    ({ authCode, maskedPan, terminalTid, processorTxId }) => ({
      outcome: 'approved',
      resultCode: 'APPROVED',
      authCode,
      maskedPan,
      terminalId: terminalTid,
      processorTxId,
    }),
  ],
  ['declined', ({ statusMessage }) => ({ outcome: 'declined', resultCode: 'DECLINED', declineReason: statusMessage })],
  ['canceled', () => ({ outcome: 'declined', resultCode: 'CANCELED', declineReason: 'Annullato sul terminale' })],
  [
    'not_reached',
    ({ statusMessage }) => ({
      outcome: 'declined',
      resultCode: NOT_REACHED,
      declineReason: statusMessage ?? 'Il terminale non ha ricevuto l’importo',
    }),
  ],
]);

/** Writes down how the charge ended; null while it hasn't. */
export function settleFromServer(db: LocalDb, txId: string, view: CloudCardView): SettleVerdict | null {
  const { status } = view;
  const outcome = FINAL_STATUSES.get(status)?.(view);
  if (!outcome) return null;
  const written = settle(db, txId, outcome, 'server');
  if (written === 'conflict' || written === 'not_allowed')
    log.error('carta cloud: esito del server non scritto sulla riga', { txId, status, written });
  return written;
}

/** Waits for news of a charge, but not for somebody who has stopped waiting. */
export async function waitForNews(
  { outcomes }: CardCloudDeps,
  txId: string,
  ms: number,
  signal?: AbortSignal,
): Promise<void> {
  if (signal?.aborted) return;
  let stop = () => {};
  const stopped = new Promise<void>((resolve) => (stop = resolve));
  signal?.addEventListener('abort', stop);
  await Promise.race([outcomes.wait(txId, ms), stopped]);
  signal?.removeEventListener('abort', stop);
}
