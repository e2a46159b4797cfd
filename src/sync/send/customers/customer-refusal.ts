import type { Fate } from '../../../domain/commands/refusal-table';
import { log } from '../../../platform/log';
import { dropLocalCustomerEdits } from '../../../store/customers/catalogue-copies';
import { markRefused, markSynced } from '../../../store/customers/copy-marks';
import { tillInstant } from '../../../store/till-time';
import { takeUpLaterCorrections } from '../../gestures/customers/correct-refused';
import { discardFlagged, giveUp } from '../../outbox/queue/command-moves';
import { pendingKinds } from '../../outbox/queue/outbox-queries';
import { fateOfRefused } from '../refusals/fate-of-refused';
import { closed, flagged, flagTextOf, type Refusal, type RefusalReading } from '../refusals/refusal';
import { refusedRuleOf } from '../refusals/refused-rule';
import type { SendOutcome } from '../send-outcome';
import { subjectsOf } from './customer-subjects';

export const readCustomerRefusal: RefusalReading = (refusal) => {
  const rule = refusedRuleOf(refusal.error);
  const fate = rule && fateOfRefused(refusal.command.kind, rule);
  return rule && fate ? SETTLE[fate](refusal, rule) : null;
};

const askForCorrection = (refusal: Refusal, rule: string): SendOutcome => {
  const { db, command, error } = refusal;
  let isCorrected = false;
  const outcome = flagged(refusal, rule, 'sync: anagrafica rifiutata dal server, comando segnalato', () => {
    isCorrected = command.orderId !== null && takeUpLaterCorrections(db, command.orderId, command);
    const [subject] = subjectsOf(command);
    if (subject && !isCorrected) markRefused(db, subject.copy, subject.id, rule, error.extensions?.details);
  });
  return isCorrected ? 'retried' : outcome;
};

/** The record isn't there any more, or stays as the cloud's documents need it. */
const letGo = (refusal: Refusal, rule: string): SendOutcome => {
  const { db, command, error } = refusal;
  const [subject] = subjectsOf(command);
  if (rule !== 'customer_has_documents') {
    log.warn('sync: anagrafica non più sul server, modifica lasciata', { kind: command.kind, id: command.id, rule });
    db.transaction(() => {
      giveUp(db, command.id, rule, flagTextOf(rule, refusal));
      if (subject?.copy === 'customer') dropLocalCustomerEdits(db, subject.id);
    });
    return 'flagged';
  }
  return flagged(refusal, rule, 'sync: cliente con documenti, modifica scartata', () => {
    discardFlagged(db, command.id);
    if (subject === undefined) return;
    const isEditedAgain = pendingKinds(db, command.orderId ?? subject.id).length > 0;
    if (isEditedAgain || dropLocalCustomerEdits(db, subject.id)) return;
    markRefused(db, subject.copy, subject.id, rule, error.extensions?.details);
  });
};

const SETTLE: Record<Fate, (refusal: Refusal, rule: string) => SendOutcome> = {
  cameAbout: (refusal) =>
    closed(refusal, () => {
      const at = tillInstant(refusal.db);
      for (const { copy, id } of subjectsOf(refusal.command)) markSynced(refusal.db, copy, id, at);
    }),
  giveUp: letGo,
  ask: askForCorrection,
  waitForRight: askForCorrection,
  sendInAnotherForm: askForCorrection,
  sendWhatIsLeft: askForCorrection,
};
