import { joinNames } from '../../../domain/floor/split-names';
import type { planSplitUndo, TableActionBlock, TableActionPlan } from '../../../domain/floor/table-actions';

export const WAITING_TEXT = 'Sto aspettando il server…';

export const BLOCK_TEXTS: Record<TableActionBlock, string> = {
  not_plain: 'Solo un tavolo semplice si unisce o si divide.',
  has_open_order: 'Il conto va prima chiuso.',
  no_partner: 'Non c’è un altro tavolo libero in questa sala.',
  offline: 'Serve la connessione per cambiare la sala.',
  part_busy: '',
};

const WHEN_ALL_FREE = 'Si riunisce quando tutte le parti sono libere:';

/** Why a joined table, or a part of a split one, can't be undone from its card now. */
export function undoReason({ undo }: TableActionPlan, busy: boolean): string | null {
  if (busy) return WAITING_TEXT;
  if (!undo || undo.block === null) return null;
  if (undo.block === 'part_busy')
    return `${WHEN_ALL_FREE} il conto di ${undo.busyPartName} va prima chiuso o spostato.`;
  if (undo.block === 'has_open_order') return 'Si separano quando il conto è chiuso o spostato.';
  return BLOCK_TEXTS[undo.block];
}

/** Why the parts of a split table can't become one again now. */
export function rejoinReason({ block, busyPartNames }: ReturnType<typeof planSplitUndo>, busy: boolean): string | null {
  if (busy) return WAITING_TEXT;
  if (block !== 'part_busy') return block && BLOCK_TEXTS[block];
  const bills = busyPartNames.length === 1 ? 'il conto' : 'i conti';
  return `${WHEN_ALL_FREE} chiudi prima ${bills} di ${joinNames(busyPartNames, 'e')}.`;
}
