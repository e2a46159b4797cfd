import {
  centsDigitsToAmountText,
  KEYPAD_EMPTY,
  KEYPAD_MODE_GLYPH,
  keypadBlockOf,
  popKeypadDigit,
  pushKeypadDigits,
  type KeypadMode,
} from '../../domain/register/keypad';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import { settledCentsOf } from '../../store/payments/collected-money';
import { RefusedGestureError } from '../../sync/gestures/refused-gesture';
import { DRAFT_ORDER_TEXT, keypadBlockText, ruleText } from '../../sync/refusals/rule-text';
import { isForLoyalty } from '../actions/clear-order/clearable-rows';
import { liveTopLevelRows, removalRule, removeOrderRows, type Approve } from '../actions/clear-order/remove-order-rows';
import type { SelectionStore } from '../selection/selection-store';
import { APPLY_TYPING, type TypingOutcome } from './apply-typing';
import type { KeypadConfirmState } from './keypad-confirm-store';

/** What the register tells the keypad, and what the keypad asks of it. */
export interface KeypadHost {
  db: LocalDb;
  /** Empty while the register shows a counter order that nobody has begun. */
  orderId: string;
  selection: SelectionStore;
  /** The marker of the course that new lines join. */
  activeCourseId?: string | null;
  mode: KeypadMode | null;
  /** What was typed under it before the keys were drawn anew. */
  typed: Pick<KeypadConfirmState, 'mode' | 'digits'> | null;
  /** Whether the operator may not write, or the order takes no changes. */
  disabled: boolean;
  approve: Approve;
  /** Asks whether to take lines off: these, or all. */
  onClear(itemIds?: readonly string[]): void;
  onModeChange(mode: KeypadMode | null): void;
  onConfirmStateChange(state: KeypadConfirmState): void;
  onSelectionConsumed(): void;
  onChanged(): void;
}

/** A sentence for the operator: something went wrong, is not possible yet, or was done. */
export interface KeypadMessage {
  kind: 'failed' | 'blocked' | 'done';
  text: string;
}

const NO_MODE_TEXT = 'Scegli prima una modalità: da soli, i numeri non cambiano niente.';
const NO_LINE_TEXT = 'Scegli una riga per cancellarla, oppure tieni premuto questo tasto per svuotare tutto l’ordine.';

const SHOWS_EUROS: readonly KeypadMode[] = ['amount', 'discount'];

const isDraft = ({ orderId }: KeypadHost) => orderId === '';

/** The order in front as it is stored; the cloud may have renamed it since the last drawing. */
const orderOf = ({ db, orderId }: KeypadHost): WorkOrder | null =>
  readOrder(db, orderId) ?? readOrder(db, resolveOrderId(db, orderId) ?? orderId);

/** Why the keypad can do nothing at all. */
function offText(host: KeypadHost): string | undefined {
  if (!isDraft(host) && orderOf(host)?.status !== OPEN_ORDER_STATUS) return ruleText('order_not_open');
  return host.disabled ? keypadBlockText('no_write_permission') : undefined;
}

/**
 * What is being typed. It is held here and not in a drawing, so that a key pressed twice counts twice, and a product
 * tapped right behind a digit comes with it.
 */
export class KeypadModel {
  private host: KeypadHost;
  private mode: KeypadMode | null;
  private digits: string;
  private told: KeypadConfirmState | null = null;
  private isWriting = false;
  private readonly say: (message: KeypadMessage | null) => void;

  constructor(host: KeypadHost, say: (message: KeypadMessage | null) => void) {
    this.host = host;
    this.mode = host.mode;
    this.digits = host.typed?.mode === host.mode ? host.typed.digits : KEYPAD_EMPTY;
    this.say = say;
  }

  /** For each drawing of the register. */
  follow(host: KeypadHost): void {
    this.host = host;
    if (host.mode !== this.mode) {
      this.mode = host.mode;
      this.digits = KEYPAD_EMPTY;
      this.say(null);
    }
    this.tell();
  }

  /** Hands the register what is typed and whether it can be applied, when that has changed. */
  readonly tell = (): void => {
    const state = this.state();
    const { told } = this;
    const fields = Object.keys(state) as (keyof KeypadConfirmState)[];
    if (told && fields.every((field) => state[field] === told[field])) return;
    this.told = state;
    this.host.onConfirmStateChange(state);
  };

  private state(): KeypadConfirmState {
    const { mode, digits, confirm } = this;
    const { db, selection, disabled } = this.host;
    const order = isDraft(this.host) ? null : orderOf(this.host);
    const selectionCount = Math.min(selection.get().length, 1);
    const orderPaidCents = order && settledCentsOf(db, order.id);
    const block = keypadBlockOf({ mode, digits, selectionCount, disabled, busy: false, orderPaidCents });
    return {
      mode,
      glyph: mode && KEYPAD_MODE_GLYPH[mode],
      displayText: mode && (SHOWS_EUROS.includes(mode) ? centsDigitsToAmountText(digits) : digits),
      digits,
      canConfirm: mode !== null && block === null && order?.status === OPEN_ORDER_STATUS,
      block,
      offText: mode !== null && isDraft(this.host) && !disabled ? DRAFT_ORDER_TEXT : null,
      confirm,
    };
  }

  readonly type = (key: string): void => {
    const isForOrder = this.mode === 'percent' || this.mode === 'discount';
    const draftText = isForOrder && isDraft(this.host) ? DRAFT_ORDER_TEXT : undefined;
    const text = offText(this.host) ?? (this.mode === null ? NO_MODE_TEXT : draftText);
    if (text) return this.blocked(text);
    this.digits = pushKeypadDigits(this.digits, key);
    this.tell();
  };

  /** Takes back what was typed, then the mode; without one, the selected lines or the course that is being filled. */
  readonly erase = (): void => {
    this.say(null);
    const text = offText(this.host);
    if (text) return this.blocked(text);
    if (this.mode === null) return void this.whenFree(() => this.removeLines());
    if (this.digits === KEYPAD_EMPTY) return this.leaveMode();
    this.digits = popKeypadDigit(this.digits);
    this.tell();
  };

  private async removeLines(): Promise<void> {
    const { db, selection, activeCourseId, approve } = this.host;
    const orderId = orderOf(this.host)?.id;
    if (orderId === undefined) return this.blocked(DRAFT_ORDER_TEXT);
    const itemIds = selection.get().length > 0 ? selection.get() : activeCourseId ? [activeCourseId] : [];
    if (itemIds.length === 0) return this.blocked(NO_LINE_TEXT);
    const lines = liveTopLevelRows(db, orderId).filter(({ id }) => itemIds.includes(id));
    const rule = lines.map((line) => removalRule(db, line)).find(Boolean);
    if (rule) return this.blocked(ruleText(rule));
    if (lines.some(isForLoyalty)) return this.host.onClear(itemIds);
    const outcome = await removeOrderRows(db, { orderId, itemIds }, approve);
    if (outcome.kind === 'done') this.done(outcome.notice);
    if (outcome.kind === 'failed') this.failed('togliere la riga', outcome.error);
  }

  /** Applies what is typed when it is called, whichever drawing it was taken from. */
  readonly confirm = (): void =>
    void this.whenFree(async () => {
      const { mode, digits } = this;
      const order = orderOf(this.host);
      if (mode === null || order === null || !this.state().canConfirm) return;
      const { db, selection, approve } = this.host;
      const outcome = await APPLY_TYPING[mode]({ db, orderId: order.id, lineIds: selection.get(), digits, approve });
      this.end(outcome);
    });

  private end(outcome: TypingOutcome): void {
    if (outcome.kind === 'failed') return this.failed(outcome.doing, outcome.error);
    if (outcome.kind === 'refused') {
      this.say({ kind: 'failed', text: outcome.text });
      return this.host.onChanged();
    }
    if (outcome.kind === 'cancelled') return;
    this.leaveMode();
    this.done(outcome.notice);
  }

  /** What is being written, or waits for somebody's approval, has to end before the next thing is. */
  private async whenFree(write: () => Promise<void>): Promise<void> {
    if (this.isWriting) return;
    this.isWriting = true;
    try {
      await write();
    } finally {
      this.isWriting = false;
    }
  }

  private leaveMode(): void {
    this.mode = null;
    this.digits = KEYPAD_EMPTY;
    this.host.onModeChange(null);
    this.tell();
  }

  readonly blocked = (text: string): void => this.say({ kind: 'blocked', text });

  readonly done = (notice?: string): void => {
    this.say(notice === undefined ? null : { kind: 'done', text: notice });
    this.host.onSelectionConsumed();
    this.host.onChanged();
  };

  readonly failed = (doing: string, error: unknown): void => {
    log.error(`cassa: ${doing}`, error);
    const isRefused = error instanceof RefusedGestureError;
    const text = isRefused ? ruleText(error.rule) : `Non è stato possibile ${doing}. Riprova.`;
    this.say({ kind: 'failed', text });
    // The lines before the one that failed have changed.
    this.host.onChanged();
  };
}
