/*
 * Turns what became of queued commands into troubles, the entries that ask a person to see to
 * something. outcomeTroubles joins three sources: outcomes nobody has seen yet, commands that are
 * still flagged, and orders with unsent dishes. An outcome is first told by its rule and kind,
 * which gives part of a trouble or null, and troubleOf then adds the lane and the guest or drops
 * the null. Commands that came too late for a closed order are gathered into one trouble per order
 * instead. Everything is read from the database at each call, so an entry disappears when its
 * cause does.
 */
import { guestOf } from '../../card/alerts/charged-guest';
import { joined } from '../../domain/joined';
import { formatCents } from '../../domain/money/cents';
import type { Trouble, TroubleKind } from '../../domain/troubles/trouble';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { asUserId } from '../../store/permissions/ids';
import { readPersonId } from '../../store/settings/operator';
import { tillNow } from '../../store/till-time';
import { isFieldLane } from '../../sync/outbox/lanes';
import { MOTHER_PRINT_NOTICE_RULE, UNPAID_CLOSING_RULE } from '../../sync/outbox/queue/command-state';
import { flaggedCommands, type FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { inputOf } from '../../sync/outbox/queue/queued-command';
import { TRIFLE_MS, unseenOutcomes, type UnseenOutcome } from '../../sync/outbox/queue/unseen-outcomes';
import { ruleText } from '../../sync/refusals/rule-text';
import { flaggedKindLabel, placeText } from './flagged-text';
import { gestureText, toldFacts, uncookedText } from './told-text';
import { PAID_UNSENT, unsentDishes } from './unsent-dishes';

/**
 * Only the kind is required. troubleOf spreads this last, so what is set here wins over its
 * defaults.
 */
type Told = Pick<Trouble, 'kind'> & Partial<Trouble>;

/** What calls for somebody of all that people do here, until they have seen to it. */
export const outcomeTroubles = (db: LocalDb): Trouble[] => [
  ...settledTroubles(db).notes,
  // Whoever made it here sees it beside the sync icon.
  ...flaggedCommands(db)
    .filter(({ orderId, actorUserId }) => actorUserId !== null && !isFieldLane(orderId))
    .flatMap((stuck) => troubleOf(db, stuck, tellStuck(db, stuck)) ?? []),
  ...[...unsentDishes(db)].flatMap(([orderId, what]) => {
    // No command stands behind unsent dishes, so the order's id serves as both id and lane. The
    // variables can stay empty because placeText reads them just when it finds no order.
    const told: Told = { kind: 'unprinted', what, why: `${PAID_UNSENT}.` };
    // flatMap would keep a null as an element; an empty list is what drops it.
    return troubleOf(db, { id: orderId, orderId, variables: '' }, told) ?? [];
  }),
];

/** What has become of gestures that didn't go as whoever made them wanted; of trifles, also for how long it is still told. */
export function settledTroubles(db: LocalDb): { notes: Trouble[]; trifles: Trouble[]; leftMs: number } {
  const outcomes = unseenOutcomes(db).filter(({ orderId }) => !isFieldLane(orderId));
  const trifles = outcomes.filter(({ isTrifle }) => isTrifle);
  const others = outcomes.filter(({ isTrifle }) => !isTrifle);
  // The newest trifle sets the time for all of them: updated 1000 ms ago, it leaves TRIFLE_MS
  // minus 1000. Without trifles Math.max gives -Infinity, and so does leftMs, so read it together
  // with the list.
  const newestMs = Math.max(...trifles.map(({ updatedAt }) => Date.parse(updatedAt)));
  return {
    notes: troublesOf(db, others),
    trifles: troublesOf(db, trifles),
    leftMs: newestMs + TRIFLE_MS - tillNow(db),
  };
}

/**
 * Late outcomes come first, one trouble per order, and the rest follow one by one. Three late
 * commands on two orders give two troubles.
 */
function troublesOf(db: LocalDb, outcomes: readonly UnseenOutcome[]): Trouble[] {
  const late = outcomes.filter(({ rule }) => rule === 'order_not_open');
  // The ids passed in come from late itself, so the list has at least one command. That is what
  // lets at(-1) and commands[0] go without a check.
  const lateOn = (orderId: string) => late.filter((outcome) => outcome.orderId === orderId);
  return [
    ...[...new Set(late.map(({ orderId }) => orderId))]
      .map(lateOn)
      .map((commands) => troubleOf(db, commands.at(-1)!, tellLate(db, commands))),
    ...outcomes
      .filter((outcome) => !late.includes(outcome))
      .map((outcome) => troubleOf(db, outcome, tell(db, outcome))),
  ].filter((trouble) => trouble !== null);
}

/**
 * The little that is needed to place a trouble, so that unsent dishes can pass without a whole
 * command.
 */
type Subject = Pick<FlaggedCommand, 'id' | 'orderId' | 'variables'>;

function troubleOf(db: LocalDb, command: Subject, told: Told | null): Trouble | null {
  const { id, orderId } = command;
  // An empty place gets through ?? but not through the || below, which is how a lane without
  // guest, order or customer becomes «Cassa».
  const place = guestOf(db, orderId) ?? placeText(db, command);
  return (
    told && { id, orderId, guest: place || 'Cassa', amountCents: null, what: null, why: null, concerns: null, ...told }
  );
}

/** Whose gesture it was. */
function madeBy(db: LocalDb, { actorUserId, madeByUserId }: FlaggedCommand): string | null {
  // A recorded actor wins. Otherwise the user who made the gesture is turned into a person's id,
  // and null remains when neither is known.
  return actorUserId ?? (madeByUserId === null ? null : readPersonId(db, asUserId(madeByUserId)));
}

/** What came too late for an order that was closed elsewhere is told together. */
function tellLate(db: LocalDb, commands: readonly UnseenOutcome[]): Told {
  // Commands without a dish in their facts leave the list. If at least one has a dish, the trouble
  // tells of dishes alone; if none has, it names the kinds, without repeats.
  const dishes = commands.flatMap(({ facts }) => (facts?.what ? [facts] : []));
  if (dishes.length === 0) {
    const lost = [...new Set(commands.map(({ kind }) => flaggedKindLabel(kind)))].join(', ');
    return { kind: 'refused', what: lost, why: 'L’ordine era già chiuso altrove: vale quello che c’è su Brimel.' };
  }
  // Asked dish by dish, but the trouble has room for one reason, so the first text that isn't null
  // is used. The amounts are added up instead: dishes of 500 and 700 cents make 1200.
  const uncooked = dishes.map(({ lineId = '' }) => uncookedText(db, commands[0]!.orderId, lineId));
  return {
    kind: 'lateDishes',
    what: dishes.map(({ what }) => what).join(', '),
    amountCents: dishes.reduce((sum, { cents }) => sum + cents, 0),
    why: uncooked.find((text) => text !== null) ?? null,
  };
}

/**
 * An order that the till doesn't have counts as not open.
 */
const isOpen = (db: LocalDb, orderId: string): boolean => readOrder(db, orderId)?.status === OPEN_ORDER_STATUS;

/**
 * The order of the checks matters: rules and kinds with a text of their own come first, and what
 * is left is told as a plain refusal. Null means that there is nothing to tell any more.
 */
function tell(db: LocalDb, outcome: UnseenOutcome): Told | null {
  const { rule, kind, lastError } = outcome;
  // The base of the refusals. The unpaid and unprinted branches don't use it, so their troubles
  // concern nobody in particular.
  const refused = { kind: 'refused', concerns: madeBy(db, outcome) } satisfies { kind: TroubleKind; concerns: unknown };
  if (rule === UNPAID_CLOSING_RULE) return tellUnpaid(db, outcome);
  if (rule === MOTHER_PRINT_NOTICE_RULE) return { kind: 'unprinted', why: lastError };
  if (kind === 'moveOrderToTable' && rule === 'table_occupied') return tellMove(db, outcome, refused);
  if (kind === 'updateCustomer' && rule === 'customer_has_documents') return { ...refused, why: HAS_DOCUMENTS };
  // The order sits at a table after all, so its refused opening needs no word. An unknown order
  // and one without a table both go on to be told.
  if (kind === 'createOrder' && readOrder(db, outcome.orderId)?.tableId != null) return null;
  return { ...refused, ...toldFacts(db, outcome) };
}

const HAS_DOCUMENTS =
  'Ha già documenti: non può tornare nominativo. Le modifiche di quel salvataggio non sono state applicate: riaprilo e rifalle senza togliere partita IVA e codice fiscale.';

function tellMove(db: LocalDb, { orderId, variables }: UnseenOutcome, refused: Told): Told | null {
  // Wherever they sit now, somebody has served them.
  if (!isOpen(db, orderId)) return null;
  const { tableId } = inputOf<{ tableId: string }>({ variables });
  // isOpen has just found the order, so the ! holds. This is the table that was asked for, not the
  // one where the order stayed; if it is gone from the catalogue, the text says «Il tavolo
  // scelto».
  const asked = readTables(db, readOrder(db, orderId)!.locationId).find(({ id }) => id === tableId)?.name;
  const taken = joined(' ', 'Il tavolo', asked ?? 'scelto', 'era già occupato');
  return { ...refused, why: `${taken}: l’ordine è rimasto dov’era.` };
}

/** Where two tills don't hear of each other, the guests may have had the same money back at both. */
const CLOSED_BEFORE =
  'il conto l’aveva già chiuso un’altra cassa. Chiedi là se li ha ridati anche lei: se sì, il cliente li ha avuti due volte, fatteli rendere; se no, correggi il conto su Brimel.';

function tellUnpaid(db: LocalDb, { orderId, state, facts }: UnseenOutcome): Told | null {
  const amountCents = facts?.cents ?? null;
  // Money already handed back is told before the state of the bill is looked at. Zero cents count
  // as nothing given back.
  if (facts?.givenBackCents) {
    const back = formatCents(facts.givenBackCents);
    const since =
      state === 'discarded' ? CLOSED_BEFORE : 'intanto il conto era cambiato altrove: controllalo su Brimel.';
    return { kind: 'unpaidBill', amountCents, why: `Al cliente sono tornati ${back}, ma ${since}` };
  }
  if (state === 'done') return { kind: 'unpaidBill', amountCents, why: 'Il conto è chiuso: controllalo su Brimel.' };
  // Worked out at the moment of telling, where the branches above use the amount remembered in
  // facts. An order that is no longer open gives 0 and therefore no trouble.
  const leftCents = isOpen(db, orderId) ? remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents) : 0;
  // It came back open, and the guests have paid the rest.
  if (leftCents === 0) return null;
  return { kind: 'unpaidBill', amountCents: leftCents, why: 'Il conto è di nuovo aperto.' };
}

/**
 * Has no null case, unlike tell: a stuck command still waits for somebody's decision.
 */
const tellStuck = (db: LocalDb, stuck: FlaggedCommand): Told => ({
  kind: 'stuck',
  concerns: madeBy(db, stuck),
  what: gestureText(db, stuck),
  why: `${ruleText(stuck.rule)} Si decide alla cassa, dallo stato della sincronizzazione.`,
});
