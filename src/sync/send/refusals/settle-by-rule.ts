import { serverAnswered } from '../../../api/graphql-executor';
import type { Fate } from '../../../domain/commands/refusal-table';
import { messageOf } from '../../../domain/message-of';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import { log } from '../../../platform/log';
import { markPaymentRefused } from '../../../store/payments/local-payment';
import { houseInstant, houseNow } from '../../../store/server-clock';
import { isHandheldDevice } from '../../../store/settings/session-choice';
import { currentCustomerId } from '../../cloud-ids/customer-renames';
import { currentLinkState } from '../../link-state';
import { markUnanswered, sendAs } from '../../outbox/queue/command-moves';
import { headOfLane, isHeldUp } from '../../outbox/queue/lane-heads';
import { inputOf } from '../../outbox/queue/queued-command';
import { pullOrderPayments } from '../../pull/pull-payments';
import { tellInHerPlace } from '../handheld/in-her-place';
import { paymentKeyOf } from '../payment-key';
import type { SendOutcome } from '../send-outcome';
import { fateOfRefused } from './fate-of-refused';
import { giveUpGesture } from './give-up-gesture';
import { letServicePass } from './mending/let-service-pass';
import { MAX_MENDINGS, mend } from './mending/mend';
import { hasServiceBehind, isServiceWaiting } from './mending/service-behind';
import { whatIsLeft } from './mending/what-is-left';
import { closed, flagged, flagTextOf, retried, sentTooSoon, type Refusal } from './refusal';
import { refusedRuleOf } from './refused-rule';

/** Settles the command as the tables say; null for a rule that this version doesn't know. */
export function settleByRule(refusal: Refusal): SendOutcome | Promise<SendOutcome> | null {
  const { db, command, error } = refusal;
  const rule = refusedRuleOf(error);
  const fate = rule && fateOfRefused(command.kind, rule);
  if (!rule || !fate) return null;
  if (isHandheldDevice(db) && mayStillCome(rule, command.attempts)) return waitForMother(refusal, rule);
  if (rule === 'customer_not_found' && isCustomerOnTheWay(refusal)) {
    return retried(refusal, 'sync: il cliente dell’incasso sta ancora partendo, si ritenta');
  }
  return SETTLE[fate](refusal, rule);
}

/** Somebody made a new customer for a payment that was in the queue before. */
function isCustomerOnTheWay({ db, command }: Refusal): boolean {
  const { customerId } = inputOf<RecordPaymentInput>(command);
  const head = customerId == null ? undefined : headOfLane(db, currentCustomerId(customerId));
  return head !== undefined && !isHeldUp(head);
}

/** What a handheld has done may still be on its way from the mother till. */
const mayStillCome = (rule: string, attempts: number): boolean =>
  rule === 'order_not_found' || (rule === 'order_item_not_found' && attempts < WAITS_FOR_A_LINE);
const WAITS_FOR_A_LINE = 4;

/** Within that time she has told the cloud, or she can't. */
const TELLS_WITHIN_MS = 60_000;

function waitForMother(refusal: Refusal, rule: string): SendOutcome {
  const { db, command } = refusal;
  const text = 'sync: non (ancora) sul server dal palmare, si ritenta';
  if (rule !== 'order_not_found' || command.orderId === null) return retried(refusal, text);
  const waitedMs = houseNow().getTime() - Date.parse(command.occurredAt);
  if (currentLinkState() !== 'mother' && waitedMs > TELLS_WITHIN_MS) tellInHerPlace(db, command.orderId);
  // She may be off for an hour: the kitchen gets its dishes then, and not a line that nobody cooks.
  return isServiceWaiting(db, command) ? sentTooSoon(refusal, text) : retried(refusal, text);
}

const SETTLE: Record<Fate, (refusal: Refusal, rule: string) => SendOutcome | Promise<SendOutcome>> = {
  cameAbout(refusal, rule) {
    const { kind, id, orderId } = refusal.command;
    log.info('sync: già così sul server, comando chiuso', { kind, id, orderId, rule });
    return closed(refusal);
  },
  giveUp: giveUpGesture,
  waitForRight: (refusal, rule) => flagged(refusal, rule, 'sync: comando in attesa di chi ne ha il permesso'),
  ask: (refusal, rule) => ask(refusal, rule),
  sendInAnotherForm(refusal, rule) {
    const { db, command } = refusal;
    // A dish that nobody has sent or paid can still be another one.
    if (command.kind === 'addOrderItem' && !hasServiceBehind(db, command)) return ask(refusal, rule);
    if (!mend(db, command, rule, flagTextOf(rule, refusal))) return ask(refusal, rule);
    log.warn('sync: comando rifiutato, riparte in un’altra forma', { kind: command.kind, id: command.id, rule });
    return 'retried';
  },
  async sendWhatIsLeft(refusal, rule) {
    const { db, command } = refusal;
    let left;
    try {
      left = command.attempts < MAX_MENDINGS ? await whatIsLeft(refusal) : null;
    } catch (error) {
      if (!serverAnswered(error)) {
        markUnanswered(db, command.id, messageOf(error));
        return 'unanswered';
      }
      left = null;
    }
    if (left === null) return ask(refusal, rule);
    log.warn('sync: comando rifiutato, riparte con quello che resta', { kind: command.kind, id: command.id, rule });
    sendAs(db, command, { variables: left }, flagTextOf(rule, refusal));
    return 'retried';
  },
};

const ask = (refusal: Refusal, rule: string): SendOutcome | Promise<SendOutcome> =>
  refusal.command.kind === 'recordPayment'
    ? askAboutPayment(refusal, rule)
    : flagged(refusal, rule, 'sync: comando rifiutato da una regola, segnalato', () => letServicePass(refusal.db));

async function askAboutPayment(refusal: Refusal, rule: string): Promise<SendOutcome> {
  const { sender, db, command } = refusal;
  const { orderId, locationId } = inputOf<RecordPaymentInput>(command);
  // Whoever is asked wants to know who else has paid.
  if (orderId && locationId) {
    await pullOrderPayments(sender, db, locationId, orderId).catch((error: unknown) =>
      log.warn('sync: altri incassi dell’ordine non letti', messageOf(error)),
    );
  }
  const paymentId = paymentKeyOf(command.variables);
  return flagged(refusal, rule, 'sync: incasso rifiutato dal server, comando segnalato', () => {
    if (paymentId) markPaymentRefused(db, paymentId, rule, command.id, houseInstant());
  });
}
