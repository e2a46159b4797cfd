import { accountName } from '../../../accounts/session/linked-accounts/till-accounts';
import { isRecord, parseJson } from '../../../domain/json';
import { workCapabilities } from '../../../domain/works/capabilities';
import { closeMissingOfDetails, closeMissingText } from '../../../domain/works/close-missing';
import { periodsLabel } from '../../../domain/works/labels/time-labels';
import { quantityText } from '../../../domain/works/quantities';
import type { LocalDb } from '../../../store/local-db';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { houseNow } from '../../../store/server-clock';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { RETRIES_EXHAUSTED_RULE, SEND_INTERRUPTED_RULE } from '../../../sync/outbox/queue/command-state';
import { SIGNED_OUT_RULE } from '../../../sync/outbox/queue/lent-names';
import { PERMISSION_DENIED_TEXT } from '../../../sync/refusals/work-error-text';
import { isGivenUp } from '../../../sync/refusals/work-rules';
import { workRuleText } from '../../../sync/refusals/work-rule-text';
import { HOURS_BESIDE_RULE, HOURS_CORRECTED_RULE, segmentIdOf, type KnownHours } from '../gestures/segment-commands';
import { overlappedHours } from '../hours/overlaps';
import { ownSegments } from '../hours/own-segments';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { closeIncompleteMissing } from '../send/close-incomplete';
import { BOTH_LINES, CORRECTED_ELSEWHERE_RULE, INVOICED_RULE } from '../send/telling/tell-quantity';
import {
  NOT_FOUND_RULE,
  PERMISSION_MISSING_RULE,
  WORK_ALREADY_DONE_RULE,
  WORK_CLOSE_INCOMPLETE_RULE,
} from '../send/work-rule-of';
import { readFieldWork, readLocationFieldWorks } from '../store/field-works';
import type { StuckCommand } from './stuck-commands';
import { periodOf, type StuckSegment } from './stuck-segment';

const GENERIC_TEXT = 'Il server ha rifiutato questo gesto. Riprova; se si ferma di nuovo, chiedi all’ufficio.';

/** In place of what a page would say of the same refusal: here nobody can do the thing again at once. */
const QUEUE_TEXTS: Readonly<Record<string, string>> = {
  [PERMISSION_MISSING_RULE]: PERMISSION_DENIED_TEXT,
  [SEND_INTERRUPTED_RULE]: 'L’invio si è interrotto a metà (app chiusa). Riprova.',
  [RETRIES_EXHAUSTED_RULE]: 'Il server l’ha rifiutato troppe volte. Riprova; se si ferma di nuovo, chiedi all’ufficio.',
  [NOT_FOUND_RULE]: 'Il server non trova più l’intervento o il bene: può averlo tolto l’ufficio. Chiedi, poi riprova.',
  work_not_assigned_to_me:
    'Questo intervento non è più assegnato a te. Chiedi all’ufficio di riassegnartelo: quello che hai fatto parte da solo.',
  work_checklist_closed:
    'È già fatto: ora solo l’ufficio può cambiarne le risposte. Se lo riapre, la tua parte da sola.',
  invalid_status_transition:
    'Da dove l’ufficio ha messo l’intervento questo passaggio non si può fare. «Fatto» parte da solo appena è di nuovo in programma.',
};

/** Said of a gesture that is over: something else was done meanwhile. */
const NOTICES: Readonly<Record<string, string>> = {
  [NOT_FOUND_RULE]:
    'Le ore che hai corretto non ci sono più: le ha tolte l’ufficio. Se le hai fatte, registrale di nuovo.',
  checklist_field_not_found: 'L’ufficio ha tolto questa domanda dalla checklist: la tua risposta non è servita.',
  [WORK_ALREADY_DONE_RULE]: 'L’intervento era già fatto ed è rimasto così: solo l’ufficio può riaprirlo o annullarlo.',
  work_line_not_mine:
    'Il servizio è rimasto com’era: non è più di un tuo intervento. Se è sbagliato, dillo all’ufficio.',
};

/** Who has written which quantity, as it stands at the end of the command's last error. */
function correctedElsewhereText({ lastError }: StuckCommand): string {
  const [theirs = null, mine = null] = lastError?.split(' ').slice(1) ?? [];
  return `Qualcuno ha già corretto la quantità: adesso è ${quantityText(theirs)}, tu hai scritto ${quantityText(mine)}. «Ritenta» mette la tua, «Scarta» lascia quella che c’è.`;
}

/** Of a work that was taken away, or invoiced, while its quantity was being corrected. */
const bothLinesText = ({ rule }: StuckCommand): string =>
  rule === INVOICED_RULE
    ? 'L’intervento è già stato fatturato, e sulla fattura ci sono tutte e due le righe: la vecchia e la tua. Dillo all’ufficio: una è di troppo.'
    : 'L’intervento non è più assegnato a te, e sul conto ci sono tutte e due le righe: la vecchia e la tua. Dillo all’ufficio: se te lo riassegna si sistema da solo, altrimenti deve toglierne una.';

export const colleagueName = (userId: string | null): string => accountName(userId) ?? 'un collega';

/** Nobody else can send it: the hours would be theirs. */
const signedOutText = ({ signerUserId }: StuckCommand): string =>
  `È di ${colleagueName(signerUserId)}, che non ha più l’accesso aperto: parte da solo appena accede di nuovo su questo dispositivo.`;

/** Why a gesture stopped, and what to do about it. */
export function issueText(db: LocalDb, command: StuckCommand, segment: StuckSegment | null): string {
  const rule = command.rule ?? '';
  if (rule === WORK_CLOSE_INCOMPLETE_RULE) return closeIssueText(db, command);
  if (command.lastError === BOTH_LINES) return bothLinesText(command);
  if (rule === CORRECTED_ELSEWHERE_RULE) return correctedElsewhereText(command);
  if (rule === SIGNED_OUT_RULE) return signedOutText(command);
  const text = segment && SEGMENT_TEXTS[rule]?.(db, command, segment);
  const notice = isGivenUp(command.kind, rule) ? NOTICES[rule] : null;
  return text || notice || QUEUE_TEXTS[rule] || workRuleText(rule) || GENERIC_TEXT;
}

type SegmentText = (db: LocalDb, command: StuckCommand, segment: StuckSegment) => string | null;

const SEGMENT_TEXTS: Partial<Record<string, SegmentText>> = {
  staff_member_segment_overlap(db, { signerUserId }, { id, workLabel, locationId, timeZone, period }) {
    if (!period) return null;
    const own = ownSegments(readLocationFieldWorks(db, locationId), staffMemberIdOf(db, locationId, signerUserId));
    const others = overlappedHours(period.startAt, period.endAt, own, id, timeZone);
    const where = others ? `ad altre tue ore: ${others}.` : 'ad altre tue ore registrate, che questa cassa non vede.';
    return `Il periodo ${period.label} su ${workLabel} si sovrappone ${where} Correggi gli orari dell’intervento: il periodo ripartirà da solo. Se sono le stesse ore, «Scarta» toglie queste.`;
  },

  [HOURS_CORRECTED_RULE](db, { kind, variables }, { workId, timeZone, period }) {
    const { before, input } = variables as { before: KnownHours; input?: Partial<KnownHours> };
    const lines = readFieldWork(db, workId)?.lines;
    const onService = (id: string | null | undefined) => {
      const name = lines?.find((line) => line.id === id)?.name;
      return name ? ` su «${name}»` : '';
    };
    const theirs = `${periodOf(before.startAt, before.endAt, timeZone)?.label}${onService(before.workProductId)}`;
    if (kind === 'deleteWorkSegment') {
      return `Le ore che hai tolto, l’ufficio le ha corrette: adesso sono ${theirs}. «Ritenta» le toglie, «Scarta» le lascia.`;
    }
    const mine = `${period?.label}${onService(input?.workProductId ?? before.workProductId)}`;
    return `L’ufficio ha corretto queste ore: adesso sono ${theirs}, tu hai scritto ${mine}. «Ritenta» mette le tue, «Scarta» lascia quelle dell’ufficio.`;
  },

  [HOURS_BESIDE_RULE](_db, { variables }, { timeZone, period }) {
    const { theirs } = variables as { theirs: { startAt: string; endAt: string }[] };
    const there = periodsLabel(theirs, timeZone, houseNow());
    return `L’ufficio ha già scritto altre tue ore (${there}), tu hai scritto ${period?.label}. «Ritenta» aggiunge le tue, «Scarta» lascia quelle dell’ufficio: se non sono giuste, correggile poi in «Orari».`;
  },

  work_segment_not_mine: (db, _command, segment) =>
    hasAddThatNeverArrived(db, segment)
      ? 'Questo periodo non è mai arrivato sul server: la sua registrazione è stata rifiutata o scartata. Se le hai fatte, registra di nuovo le ore.'
      : 'Il server non riconosce queste ore come tue: possono essere di un collega o non essere mai arrivate al server. Se serve, registrale di nuovo.',
};

const hasAddThatNeverArrived = (db: LocalDb, { id, workId }: StuckSegment): boolean =>
  db
    .all<{ variables: string }>(
      `SELECT variables FROM outbox_command WHERE order_id = ? AND kind = 'addWorkSegment' AND state <> 'done'`,
      [workLaneOf(workId)],
    )
    .some(({ variables }) => segmentIdOf('addWorkSegment', parseJson(variables)) === id);

/** What the cloud named as missing when it refused to close the work. */
function closeIssueText(db: LocalDb, { lastError, variables }: StuckCommand): string {
  const missing = closeMissingOfDetails({ missing: closeIncompleteMissing(lastError) });
  const reason = closeMissingText(missing).toLowerCase() || 'manca ancora qualcosa';
  if (missing.join() !== 'customer') {
    return `Non si è chiuso: ${reason}. Completa quello che manca: «Fatto» riparte da solo.`;
  }
  const locationId = isRecord(variables) ? String(variables.locationId) : '';
  const { customerPromote } = workCapabilities(readPermissions(db, locationId));
  const next = customerPromote ? 'Completa il cliente' : 'Fallo completare all’ufficio';
  return `Non si è chiuso: ${reason}. ${next}, poi tocca «Ritenta».`;
}
