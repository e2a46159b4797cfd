import { parseJsonRecord } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { settingKeyFor } from '../../../store/settings/setting-keys';
import { currentLineId } from '../../cloud-ids/line-renames';
import type { OrderTicketPayload } from './order-ticket';

/** That a printer had it in hand says nothing of the paper. */
const CERTAINLY_NOT_OUT = `(attempts = 0 OR error NOT IN ('sent_unconfirmed', 'interrupted_at_shutdown'))
  AND NOT EXISTS (SELECT 1 FROM local_setting WHERE key = '${settingKeyFor('printedSheets', '')}' || print_ledger.id)`;

/** The lines whose first sheet this device has yet to print: nobody in the kitchen can know of them. */
export function linesOnWaitingSheets(db: LocalDb): ReadonlySet<string> {
  const sheets = db.all<{ payload: string }>(
    `SELECT payload FROM print_ledger
      WHERE status IN ('queued', 'printing', 'failed') AND kind = 'order_ticket' AND ${CERTAINLY_NOT_OUT}`,
  );
  const isFirst = ({ kind = 'ticket' }: Partial<OrderTicketPayload>) => kind === 'ticket';
  const items = sheets
    .map(({ payload }) => parseJsonRecord<OrderTicketPayload>(payload))
    .filter(isFirst)
    .flatMap((sheet) => sheet.items ?? []);
  return new Set(items.flatMap(({ lines = [] }) => lines.map(({ id }) => currentLineId(id))));
}
