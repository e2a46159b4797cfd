import { parseJson } from '../../../domain/json';
import { closeMissingOfDetails, closeMissingText } from '../../../domain/works/close-missing';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { SEND_INTERRUPTED_RULE } from '../../../sync/outbox/queue/command-state';
import { PERMISSION_DENIED_TEXT } from '../../../sync/refusals/work-error-text';
import { workRuleText } from '../../../sync/refusals/work-rule-text';
import { segmentIdOf } from '../gestures/segment-commands';
import { overlappedHours } from '../hours/overlaps';
import { ownSegments } from '../hours/own-segments';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { closeIncompleteMissing } from '../send/close-incomplete';
import { PERMISSION_MISSING_RULE, WORK_CLOSE_INCOMPLETE_RULE } from '../send/refusal-outcome';
import { readLocationFieldWorks } from '../store/field-works';
import type { StuckCommand } from './stuck-commands';
import type { StuckSegment } from './stuck-segment';

const GENERIC_TEXT = 'Il server ha rifiutato questo gesto. Riprova; se si ferma di nuovo, chiedi all’ufficio.';

const QUEUE_TEXTS: Readonly<Record<string, string>> = {
  [PERMISSION_MISSING_RULE]: PERMISSION_DENIED_TEXT,
  [SEND_INTERRUPTED_RULE]: 'L’invio si è interrotto a metà (app chiusa). Riprova.',
};

/** Why a gesture stopped, and what to do about it. */
export function issueText(db: LocalDb, command: StuckCommand, segment: StuckSegment | null): string {
  const rule = command.rule ?? '';
  if (rule === WORK_CLOSE_INCOMPLETE_RULE) return closeIssueText(command.lastError);
  const text = segment && SEGMENT_TEXTS[rule]?.(db, command, segment);
  return text || workRuleText(rule) || QUEUE_TEXTS[rule] || GENERIC_TEXT;
}

type SegmentText = (db: LocalDb, command: StuckCommand, segment: StuckSegment) => string | null;

const SEGMENT_TEXTS: Partial<Record<string, SegmentText>> = {
  staff_member_segment_overlap(db, { kind, signerUserId }, { id, workLabel, locationId, timeZone, period }) {
    if (!period) return null;
    const own = ownSegments(readLocationFieldWorks(db, locationId), staffMemberIdOf(db, locationId, signerUserId));
    const others = overlappedHours(period.startAt, period.endAt, own, id, timeZone);
    const where = others ? `ad altre tue ore: ${others}.` : 'ad altre tue ore registrate, che questa cassa non vede.';
    const next =
      kind === 'addWorkSegment'
        ? 'Correggi gli orari dell’intervento: il periodo ripartirà da solo.'
        : 'Correggi gli orari dell’intervento, poi scarta questo gesto.';
    return `Il periodo ${period.label} su ${workLabel} si sovrappone ${where} ${next}`;
  },

  work_segment_not_mine: (db, _command, segment) =>
    hasAddThatNeverArrived(db, segment)
      ? 'Questo periodo non è mai arrivato sul server: la sua registrazione è stata rifiutata o scartata. Scarta questo gesto e registra di nuovo le ore.'
      : 'Il server non riconosce queste ore come tue: possono essere di un collega o non essere mai arrivate al server. Scarta questo gesto e, se serve, registra di nuovo le ore.',
};

const hasAddThatNeverArrived = (db: LocalDb, { id, workId }: StuckSegment): boolean =>
  db
    .all<{ variables: string }>(
      `SELECT variables FROM outbox_command WHERE order_id = ? AND kind = 'addWorkSegment' AND state <> 'done'`,
      [workLaneOf(workId)],
    )
    .some(({ variables }) => segmentIdOf('addWorkSegment', parseJson(variables)) === id);

/** What the cloud named as missing when it refused to close the work. */
export function closeIssueText(lastError: string | null): string {
  const missing = closeMissingOfDetails({ missing: closeIncompleteMissing(lastError) });
  const reason = closeMissingText(missing).toLowerCase() || 'manca ancora qualcosa';
  const next =
    missing.join() === 'customer'
      ? 'Completa il cliente, poi tocca «Ritenta».'
      : 'Tocca «Scarta» (si perde solo il «Fatto»), completa quello che manca e premi di nuovo «Fatto».';
  return `Non si è chiuso: ${reason}. ${next}`;
}
