import type { GraphqlCallOptions, GraphqlExecutor } from '../../api/graphql-executor';
import type { IdTokenResult } from '../../api/id-token';
import type { LocalDb } from '../../store/local-db';
import type { QueuedCommand } from '../outbox/queue/queued-command';
import type { ReceiptUploadTarget } from './receipt-upload-target';
import type { SendOutcome } from './send-outcome';

/** A handheld walks in and out of reach, and its waiter stands at the table. */
export const HANDHELD_SERVER_TIMEOUT_MS = 10_000;

/** What a command needs on its way to the cloud. */
export interface CommandSender {
  execute: GraphqlExecutor['execute'];
  /** Without it the transport's own limit holds. */
  timeoutMs?: number;
  /** The session of whoever approved a gesture. */
  signerToken?(userId: string): Promise<IdTokenResult>;
  /** Who is at work on this till: they are asked to sign in again when their session has ended. */
  activeUserId?(): string | null;
  /** The terminal named for a handheld's command that doesn't name its own. */
  forwardingTerminalId?: string;
  printLedger?: PrintLedgerMarks;
  sendWork?: WorkCommandSender;
}

/** One command on its way. */
export interface Sending {
  sender: CommandSender;
  db: LocalDb;
  command: QueuedCommand;
}

/** The till's own record of the fiscal documents it printed. Each mark runs in the transaction that settles the report. */
export interface PrintLedgerMarks {
  markUploaded(db: LocalDb, target: ReceiptUploadTarget): void;
  markUploadRefused(db: LocalDb, target: ReceiptUploadTarget, why: string): void;
  /** `variables` are those of the refused copy, as the outbox has them. */
  giveUpDigitalCopy(db: LocalDb, variables: string, why: string, at: string): void;
  /** The cloud has a payment of this till, and has its receipt printed. */
  notePaymentSent?(db: LocalDb, variables: string): void;
}

/** Sends a command of field work and settles it in the outbox. */
export type WorkCommandSender = (
  sender: CommandSender,
  db: LocalDb,
  command: QueuedCommand,
  options: GraphqlCallOptions,
) => Promise<SendOutcome>;
