import { unregisteredCardTxs } from '../../../src/card/alerts/unregistered-card-txs';
import { unknownTxs } from '../../../src/card/ledger/card-tx';
import { readFiscalAlerts } from '../../../src/hub/alerts/read-fiscal-alerts';
import { nowAlerts } from '../../../src/hub/now/now-alerts';
import { collectIssues } from '../../../src/issues/collect-issues';
import { readClockSkewMs } from '../../../src/print/fiscal/job-age';
import { isForOperator } from '../../../src/print/ledger/ledger-reasons';
import { readUnsettledJobs } from '../../../src/print/unsettled/unsettled-jobs';
import type { LocalDb } from '../../../src/store/local-db';
import type { RunningApp } from '../till';

const idsOf = (db: LocalDb, rows: string): string[] => db.all<{ id: string }>(rows).map(({ id }) => id);

/** Somebody gave them up when they read why the cloud won't have them. */
const paymentsGivenUp = (db: LocalDb) =>
  idsOf(
    db,
    `SELECT json_extract(variables, '$.idempotencyKey') AS id FROM outbox_command
      WHERE kind = 'recordPayment' AND state = 'discarded'`,
  );

const documentsGivenUp = (db: LocalDb) =>
  idsOf(
    db,
    `SELECT print_ledger.id FROM print_ledger JOIN outbox_command ON order_id = subject_id
      WHERE outbox_command.kind = 'recordPrintedReceipt' AND state = 'discarded'`,
  );

/** The documents on paper that the cloud won't have, of which somebody at the till is told, or was. */
export const documentsAskedAbout = ({ db, stack }: RunningApp): string[] => [
  ...paymentsGivenUp(db),
  ...documentsGivenUp(db),
  ...stack.ledger
    .notRecorded()
    .flatMap(({ id, refusal, awaitingUser }) => (refusal !== null || awaitingUser ? id : [])),
];

/** The charges that the till asks about: has the guest paid, and for what? */
export const chargesAskedAbout = ({ db }: RunningApp): string[] => [
  ...paymentsGivenUp(db),
  ...unregisteredCardTxs(db).map(({ tx }) => tx.id),
  ...unknownTxs(db).map(({ id }) => id),
];

/** What the badge counts and the office hears of, by the rows that are in trouble. */
function issuesOf(db: LocalDb): string[] {
  collectIssues(db);
  return idsOf(db, 'SELECT source_key AS id FROM device_issue');
}

/** By what the till's tables say. */
const UNDECIDED: readonly [what: string, rows: string][] = [
  ['a print job', `SELECT id, error AS why FROM print_ledger WHERE status IN ('failed', 'needs_check')`],
  [
    'a document that the cloud lacks',
    `SELECT id, upload_error AS why FROM print_ledger
      WHERE status = 'completed' AND kind IN ('receipt', 'void') AND uploaded_at IS NULL`,
  ],
  [
    'a refused command',
    // A refused payment is one question, not two.
    `SELECT COALESCE((SELECT id FROM local_payment WHERE refused_command_id = outbox_command.id), id) AS id, rule AS why
      FROM outbox_command WHERE state = 'flagged'`,
  ],
  [
    'a payment that the cloud lacks',
    'SELECT id, refused_rule AS why FROM local_payment WHERE synced_at IS NULL OR refused_rule NOT NULL',
  ],
  [
    'a charge',
    `SELECT id, state AS why FROM card_tx WHERE state NOT IN ('declined', 'aborted') AND order_id NOT NULL
      AND record_dismissed_at IS NULL AND NOT EXISTS (SELECT 1 FROM local_payment
        WHERE local_payment.card_tx_id = card_tx.id AND refused_rule IS NULL)`,
  ],
];

/** What only a person can settle, although none of the till's screens tells anybody. */
export function untold(app: RunningApp): string[] {
  const { db, stack, hub } = app;
  const jobs = readUnsettledJobs(db, {
    locationId: hub.locationId,
    fiscalTrouble: stack.fiscalTrouble(),
    isFiscalHub: hub.isFiscalHub(),
    heldUp: stack.queue.heldUp(),
  });
  const alerts = [...readFiscalAlerts({ getHubDeps: () => hub, readClockSkewMs }), ...nowAlerts(hub)];
  const isAlerted = (...kinds: string[]) => alerts.some(({ kind }) => kinds.includes(kind));
  const decisions = stack.ledger.failed().filter(({ error }) => isForOperator(error));
  const told = new Set([
    ...jobs.map(({ id }) => id),
    ...(isAlerted('decisions') ? decisions.map(({ id }) => id) : []),
    ...(isAlerted('not_recorded', 'reports_waiting_user') ? documentsAskedAbout(app) : []),
    ...chargesAskedAbout(app),
    ...issuesOf(db),
  ]);
  return UNDECIDED.flatMap(([what, rows]) =>
    db
      .all<{ id: string; why: string | null }>(rows)
      .filter(({ id }) => !told.has(id))
      .map(({ id, why }) => `nobody is told of ${what}: ${id} (${why})`),
  );
}
