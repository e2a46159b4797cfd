import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosDeviceIssueListDocument } from '../../api/operations/tills/device-issues';
import { messageOf } from '../../domain/message-of';
import type { Trouble } from '../../domain/troubles/trouble';
import { log } from '../../platform/log';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import { closeEnded } from '../../print/receipts/reconcile-receipts';
import { createReceiptServer } from '../../print/receipts/receipt-server';
import { leftByTill } from '../../print/unsettled/print-troubles';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice } from '../../store/settings/session-choice';
import { reportIssues, reportSettledIssues } from '../reporting/report-issues';
import { paymentTroubles } from './payment-troubles';

/**
 * Money that may have been taken at one till and be asked for again at the next: each device tells the cloud at once, and
 * reads what the others have told. Whoever can't reach it goes by what it said last.
 */
export function followHouse(executor: GraphqlExecutor, db: LocalDb, locationId: string, everyMs: number) {
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let told = '[]';
  let toTell = told;
  let heard: readonly Trouble[] = [];

  async function tell(): Promise<void> {
    const telling = toTell;
    if (telling === told) return;
    const { interrupted } = await reportIssues(executor, db);
    if (interrupted) return;
    await reportSettledIssues(executor, db);
    told = telling;
  }

  /** Where this device prints, its printing asks. */
  async function settleLeftReceipts(): Promise<void> {
    const left = isHandheldDevice(db) ? leftByTill(db).filter(({ kind }) => isUploadableKind(kind)) : [];
    if (left.length > 0) await closeEnded({ db, locationId }, createReceiptServer(executor), left);
  }

  async function ask(): Promise<void> {
    try {
      await tell();
      const { deviceIssues } = await executor.execute(PosDeviceIssueListDocument, { locationId, terminalId: null });
      const own = new Set(db.all<{ id: string }>('SELECT id FROM device_issue').map(({ id }) => id));
      heard = paymentTroubles(
        db,
        deviceIssues.filter(({ id }) => !own.has(id)),
      );
      await settleLeftReceipts();
    } catch (error) {
      log.info('problemi: quelli delle altre casse non letti', messageOf(error));
    }
    if (!isStopped) timer = setTimeout(() => void ask(), everyMs);
  }
  void ask();

  return {
    troubles: () => heard,
    /** What this device has found, as it is now. */
    note(here: readonly Trouble[]): void {
      toTell = JSON.stringify(here.filter(({ kind }) => kind === 'payment').map(({ id }) => id));
    },
    stop(): void {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
