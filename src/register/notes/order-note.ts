import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { doSetOrderNote } from '../../sync/gestures/lines/notes';

/** An order's note while somebody writes it. */
export interface NoteDraft {
  text: string;
  /** What the order said when the writing began. */
  base: string | null;
  error: string | null;
}

const CHANGED_ELSEWHERE = 'La nota è cambiata da un’altra cassa: questa è quella nuova. Rileggila e salva di nuovo.';
const NOT_SAVED = 'Non è stato possibile salvare la nota: riprova.';

/** The order may have got another name since it was drawn. */
const readNow = (db: LocalDb, orderId: string) => readOrder(db, resolveOrderId(db, orderId) ?? orderId);

export function beginNote(db: LocalDb, orderId: string): NoteDraft {
  const base = readNow(db, orderId)?.note ?? null;
  return { text: base ?? '', base, error: null };
}

/** Writes the note on the order, or answers the draft to go on with. */
export function saveNote(db: LocalDb, orderId: string, draft: NoteDraft): NoteDraft | null {
  try {
    const order = readNow(db, orderId);
    if (order && order.note !== draft.base) return { ...joined(draft, order.note), error: CHANGED_ELSEWHERE };
    doSetOrderNote(db, order?.id ?? orderId, draft.text.trim() === '' ? null : draft.text);
    return null;
  } catch (error) {
    log.error('cassa: nota dell’ordine non salvata', error);
    return { ...draft, error: NOT_SAVED };
  }
}

/** What was written here stays under the note of the other till: whoever just saves again must not lose an allergy. */
function joined({ text, base }: NoteDraft, note: string | null): Pick<NoteDraft, 'text' | 'base'> {
  const isWritten = text.trim() !== '' && text !== base && text !== note;
  return { text: [note, isWritten && text].filter(Boolean).join('\n'), base: note };
}
