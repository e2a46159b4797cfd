import type { LocalDb } from '../store/local-db';

/** Conditions that a person has to look into, by what they have in common. */
interface OpenIssues {
  title: string;
  count: number;
}

const REFUSED_PAYMENTS = 'SELECT refused_command_id FROM local_payment WHERE refused_rule IS NOT NULL';

const SOURCES: Record<string, string> = {
  // A refused payment is one issue, not two.
  'Comando fermo': `SELECT COUNT(*) FROM outbox_command AS command WHERE state = 'flagged'
    AND NOT EXISTS (${REFUSED_PAYMENTS} AND refused_command_id = command.id)`,
  'Comando scartato dopo 24 ore': `SELECT COUNT(*) FROM outbox_command
    WHERE state = 'discarded' AND rule = 'command_auto_discarded'`,
  'I totali non coincidono': 'SELECT COUNT(DISTINCT order_id) FROM divergence',
  'Da verificare': `SELECT COUNT(*) FROM print_ledger WHERE status = 'needs_check'`,
  // Several tries to charge the same order are one question: has the guest paid?
  'Carta in sospeso': `SELECT COUNT(DISTINCT CASE WHEN kind = 'payment' THEN COALESCE(order_id, id) ELSE id END)
    FROM card_tx WHERE state = 'unknown' AND payment_id IS NULL`,
  'Incasso rifiutato': `SELECT COUNT(*) FROM (${REFUSED_PAYMENTS})`,
};

const COUNTS = Object.entries(SOURCES)
  .map(([title, count]) => `SELECT '${title}' AS title, (${count}) AS count`)
  .join(' UNION ALL ');

export const readOpenIssues = (db: LocalDb): OpenIssues[] =>
  db.all<OpenIssues>(COUNTS).filter(({ count }) => count > 0);

export const issueBadgeCount = (db: LocalDb): number => readOpenIssues(db).reduce((sum, { count }) => sum + count, 0);
