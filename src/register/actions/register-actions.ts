import type { KeypadMode } from '../../domain/register/keypad';
import { REGISTER_BUTTON_DEFAULTS, type RegisterButtonId } from '../../domain/register/layout/buttons';
import { courseButtonDisabled, lineButtonDisabled } from '../../domain/register/line-selection';
import { DRAFT_ORDER_TEXT } from '../../sync/refusals/rule-text';
import { explainingAction, heldAction, type Explain } from './action-kinds';
import { REGISTER_BUTTON_LABELS } from './button-label';
import type { RegisterAction, RegisterActions } from './register-action';

/** What the buttons do. */
export interface RegisterActionHandlers {
  course(): void;
  modifiers(itemId: string): void;
  orderNote(): void;
  search(): void;
  covers(): void;
  /** Null leaves the mode. */
  pickMode(mode: KeypadMode | null): void;
  /** Null opens the whole checkout. */
  openCheckout(quick: 'card' | 'cash' | null): void;
  prebill(): void;
  prebillLongPress?(): void;
  subtotal(): void;
  explain: Explain;
}

/** What decides which buttons are there and on. */
export interface RegisterActionFacts {
  canPay: boolean;
  /** Why the order can't be written on. */
  railOffReason: string | undefined;
  /** Why nothing can be collected on it. */
  checkoutOffReason: string | undefined;
  selectedItemIds: readonly string[];
  /** The one line selected is the cover. */
  selectionHasCover: boolean;
  hasOrderNote: boolean;
  atTable: boolean;
  /** Nobody has begun the order yet. */
  onDraft: boolean;
  coverOnSale: boolean;
  keypadMode: KeypadMode | null;
}

export interface RegisterActionsInput extends RegisterActionFacts {
  handlers: RegisterActionHandlers;
  /** Those of `buildNewButtonActions`. */
  extraActions: RegisterActions;
}

interface ButtonRule {
  press(handlers: RegisterActionHandlers, facts: RegisterActionFacts): void;
  longPress?: 'prebillLongPress';
  /** Why it's off although the order can be written on. */
  offReason?(facts: RegisterActionFacts): string | false;
  isLit?(facts: RegisterActionFacts): boolean;
  /** Over the reason, in place of the label. */
  title?: string;
}

const modeRule = (mode: KeypadMode, offReason?: ButtonRule['offReason']): ButtonRule => ({
  press: ({ pickMode }, { keypadMode }) => pickMode(keypadMode === mode ? null : mode),
  offReason,
  isLit: ({ keypadMode }) => keypadMode === mode,
});
const notBegun = ({ onDraft }: RegisterActionFacts) => onDraft && DRAFT_ORDER_TEXT;

const RULES: { readonly [id in RegisterButtonId]?: ButtonRule } = {
  course: {
    press: ({ course }) => course(),
    offReason: ({ selectedItemIds }) =>
      courseButtonDisabled(selectedItemIds.length) &&
      'Il «segue» vale su tutto l’ordine, non su una riga: togli la selezione.',
  },
  modifiers: {
    press: ({ modifiers }, { selectedItemIds }) => modifiers(selectedItemIds[0]!),
    offReason: ({ selectedItemIds, selectionHasCover }) =>
      (lineButtonDisabled(selectedItemIds.length) && 'Scegli una riga sola per gestirne i modificatori.') ||
      (selectionHasCover && 'Il coperto non ha modificatori.'),
  },
  note: {
    press: ({ orderNote }) => orderNote(),
    offReason: notBegun,
    isLit: ({ hasOrderNote }) => hasOrderNote,
    title: 'Nota dell’ordine',
  },
  search: { press: ({ search }) => search() },
  covers: {
    press: ({ covers }) => covers(),
    offReason: ({ atTable, coverOnSale }) =>
      (!atTable &&
        'I coperti si contano sugli ordini al tavolo: dal banco si chiedono spostando l’ordine su un tavolo.') ||
      (!coverOnSale && 'Questa sede non ha il coperto.'),
  },
  mode_amount: modeRule('amount'),
  mode_quantity: modeRule('quantity'),
  mode_percent: modeRule('percent', notBegun),
  mode_discount: modeRule('discount', notBegun),
  card: { press: ({ openCheckout }) => openCheckout('card') },
  cash: { press: ({ openCheckout }) => openCheckout('cash') },
  checkout: { press: ({ openCheckout }) => openCheckout(null) },
  prebill: { press: ({ prebill }) => prebill(), longPress: 'prebillLongPress' },
  subtotal: { press: ({ subtotal }) => subtotal() },
};
const RULE_ENTRIES = Object.entries(RULES) as [RegisterButtonId, ButtonRule][];

/** For the buttons that the submit button answers for. */
const PLACEHOLDER: RegisterAction = {
  onPress: () => {},
  reason: 'Non ancora disponibile su questa cassa.',
  offBehaviour: 'hold',
};
const PLACEHOLDERS: RegisterActions = {
  send_confirm: PLACEHOLDER,
  send: PLACEHOLDER,
  confirm: PLACEHOLDER,
};

/** What every button does now. Those that collect money hold while there is none to collect; the others explain. */
export function buildRegisterActions({ handlers, extraActions, ...facts }: RegisterActionsInput): RegisterActions {
  const { canPay, railOffReason, checkoutOffReason } = facts;
  const actions: { [id in RegisterButtonId]?: RegisterAction } = { ...PLACEHOLDERS, ...extraActions };
  for (const [id, rule] of RULE_ENTRIES) {
    const press = () => rule.press(handlers, facts);
    if (REGISTER_BUTTON_DEFAULTS[id].payment) {
      const longPress = rule.longPress && handlers[rule.longPress];
      if (canPay) actions[id] = heldAction({ reason: checkoutOffReason, press, longPress });
      continue;
    }
    const reason = railOffReason ?? (rule.offReason?.(facts) || undefined);
    const title = rule.title ?? REGISTER_BUTTON_LABELS[id];
    actions[id] = {
      ...explainingAction({ reason, press }, { explain: handlers.explain, title }),
      lit: rule.isLit?.(facts),
    };
  }
  return actions;
}
