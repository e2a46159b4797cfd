import { isRecord } from '../../../domain/json';
import { TABLE_GONE_TEXT } from '../seat-guests';

const PARENT_BUSY = 'Il tavolo ha un conto aperto: va prima chiuso.';

const RULE_TEXTS = new Map<unknown, string>([
  ['join_mixed_floor', 'I tavoli da unire devono stare nella stessa sala.'],
  ['join_requires_two_children', 'Per unire servono almeno due tavoli.'],
  ['join_duplicate_child', 'Lo stesso tavolo è stato scelto due volte.'],
  ['join_child_not_physical', 'Si uniscono solo tavoli semplici, non già uniti o divisi.'],
  ['join_child_has_open_order', 'Uno dei tavoli ha un conto aperto: va prima chiuso.'],
  ['split_requires_two_names', 'Servono almeno due parti.'],
  ['split_parent_has_open_order', PARENT_BUSY],
  ['dissolve_has_open_order', 'Una delle parti ha un conto aperto: va prima chiuso o spostato.'],
  ['dissolve_not_composition', 'Questo tavolo non è né unito né diviso.'],
  ['dissolve_orphaned_leaf', 'Questa parte non trova più il suo tavolo: aggiorna la sala.'],
  ['status_has_open_order', PARENT_BUSY],
  ['status_archived', 'Il tavolo non esiste più: aggiorna la sala.'],
]);

/** Why the room stayed as it was, in one sentence. */
export function structureFailureText(error: unknown): string {
  const { extensions, code, serverAnswered } = isRecord(error) ? error : {};
  const ruleText = isRecord(extensions) && RULE_TEXTS.get(extensions.rule);
  if (ruleText) return ruleText;
  if (code === 'TABLE_NOT_ORDERABLE') return TABLE_GONE_TEXT;
  return serverAnswered === true
    ? 'Il server non ha accettato il gesto. Riprova, e se si ripete avvisa un responsabile.'
    : 'Nessuna risposta dal server: serve la connessione per cambiare la sala.';
}
