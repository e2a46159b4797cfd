/*
 * Defines the buttons that a register can show, the choices a business has for each, and the
 * defaults behind them. The defaults table drives the functions at the end: a button's group
 * follows from its payment flag and then its glyph, its text zone from the payment flag and a
 * short list of submitting buttons. The glyphs of the mode buttons come from the keypad, so both
 * show the same sign.
 */
import { KEYPAD_MODE_GLYPH } from '../keypad';

/**
 * The id type is taken from this list, so a new id doesn't compile until REGISTER_BUTTON_DEFAULTS
 * has an entry for it. That entry also decides its group and, unless it is a submitting button,
 * its text zone.
 */
export const REGISTER_BUTTON_IDS = [
  'card',
  'cash',
  'checkout',
  'prebill',
  'subtotal',
  'modifiers',
  'course',
  'note',
  'search',
  'mode_amount',
  'mode_quantity',
  'mode_percent',
  'mode_discount',
  'coupon',
  'covers',
  'invoice',
  'clear_order',
  'scan',
  'send_confirm',
  'send',
  'confirm',
] as const;
export type RegisterButtonId = (typeof REGISTER_BUTTON_IDS)[number];

export const REGISTER_BUTTON_TONES = ['neutral', 'primary', 'info', 'success', 'danger'] as const;
export type RegisterButtonTone = (typeof REGISTER_BUTTON_TONES)[number];

export const REGISTER_BUTTON_DISPLAYS = ['icon_text', 'icon', 'text'] as const;
export type RegisterButtonDisplay = (typeof REGISTER_BUTTON_DISPLAYS)[number];

/** The glyphs of the icon font that a business can put on a button. */
export const REGISTER_ICON_IDS = [
  'credit-card',
  'banknote',
  'receipt',
  'printer',
  'calculator',
  'arrow-down-to-line',
  'plus-square',
  'notebook-pen',
  'search',
  'send',
  'wallet',
  'coins',
  'hand-coins',
  'ticket',
  'percent',
  'tag',
  'star',
  'utensils',
  'coffee',
  'wine',
  'pizza',
  'user',
  'users',
  'clock',
  'bell',
  'file-text',
  'trash-2',
  'scan-qr-code',
  'check',
] as const;
export type RegisterIconId = (typeof REGISTER_ICON_IDS)[number];

export const REGISTER_PRINT_OPTIONS = ['copy', 'sendUnsent'] as const;
export type RegisterPrintOption = (typeof REGISTER_PRINT_OPTIONS)[number];
/**
 * Narrower than the payment group: checkout and subtotal belong to that one but aren't listed
 * here.
 */
export const REGISTER_PRINT_BUTTON_IDS: readonly RegisterButtonId[] = ['cash', 'card', 'prebill', 'invoice'];

export const REGISTER_PREBILL_MODES = ['ticket', 'discard', 'combined'] as const;
export type RegisterPrebillMode = (typeof REGISTER_PREBILL_MODES)[number];

/** What a business chose for one button; what it left open falls back to the button's defaults. */
export interface RegisterButtonConfig {
  id: RegisterButtonId;
  label?: string;
  icon?: RegisterIconId;
  display?: RegisterButtonDisplay;
  tone?: RegisterButtonTone;
  /** `copy`: the payment prints its courtesy copy (yes when absent). `sendUnsent`: unsent lines go to the kitchen too. */
  print?: { [option in RegisterPrintOption]?: boolean };
  prebillMode?: RegisterPrebillMode;
}

export interface RegisterButtonDefault {
  /**
   * Null for the mode buttons, which have a glyph instead; each entry of the table below sets
   * exactly one of the two.
   */
  icon: RegisterIconId | null;
  /** Keypad modes show their glyph in place of an icon, whatever the layout says. */
  glyph: string | null;
  tone: RegisterButtonTone;
  /**
   * Puts the button in the "payment" group and its text in the "actionButtons" zone. It covers
   * more than taking money: prebill, subtotal and invoice have it too.
   */
  payment: boolean;
}

export const REGISTER_BUTTON_DEFAULTS: Readonly<Record<RegisterButtonId, RegisterButtonDefault>> = {
  card: { icon: 'credit-card', glyph: null, tone: 'info', payment: true },
  cash: { icon: 'banknote', glyph: null, tone: 'success', payment: true },
  checkout: { icon: 'receipt', glyph: null, tone: 'primary', payment: true },
  prebill: { icon: 'printer', glyph: null, tone: 'neutral', payment: true },
  subtotal: { icon: 'calculator', glyph: null, tone: 'neutral', payment: true },
  modifiers: { icon: 'plus-square', glyph: null, tone: 'neutral', payment: false },
  course: { icon: 'arrow-down-to-line', glyph: null, tone: 'neutral', payment: false },
  note: { icon: 'notebook-pen', glyph: null, tone: 'neutral', payment: false },
  search: { icon: 'search', glyph: null, tone: 'neutral', payment: false },
  mode_amount: { icon: null, glyph: KEYPAD_MODE_GLYPH.amount, tone: 'neutral', payment: false },
  mode_quantity: { icon: null, glyph: KEYPAD_MODE_GLYPH.quantity, tone: 'neutral', payment: false },
  mode_percent: { icon: null, glyph: KEYPAD_MODE_GLYPH.percent, tone: 'neutral', payment: false },
  mode_discount: { icon: null, glyph: KEYPAD_MODE_GLYPH.discount, tone: 'neutral', payment: false },
  coupon: { icon: 'ticket', glyph: null, tone: 'primary', payment: false },
  covers: { icon: 'users', glyph: null, tone: 'neutral', payment: false },
  invoice: { icon: 'file-text', glyph: null, tone: 'neutral', payment: true },
  clear_order: { icon: 'trash-2', glyph: null, tone: 'neutral', payment: false },
  scan: { icon: 'scan-qr-code', glyph: null, tone: 'neutral', payment: false },
  send_confirm: { icon: 'send', glyph: null, tone: 'neutral', payment: false },
  send: { icon: 'send', glyph: null, tone: 'neutral', payment: false },
  confirm: { icon: 'check', glyph: null, tone: 'neutral', payment: false },
};

/**
 * These names are also the keys of buttonStyle in RegisterAppearance, so renaming one changes the
 * shape of that record.
 */
export const REGISTER_BUTTON_GROUPS = ['payment', 'actions', 'modes'] as const;
export type RegisterButtonGroup = (typeof REGISTER_BUTTON_GROUPS)[number];

/**
 * The glyph is the only mark of a mode, so giving one to a button such as note would move it from
 * "actions" to "modes".
 */
export const isModeButtonId = (id: RegisterButtonId) => REGISTER_BUTTON_DEFAULTS[id].glyph !== null;

export function registerButtonGroup(id: RegisterButtonId): RegisterButtonGroup {
  // Payment is asked first and would win over a glyph. So cash is in "payment", mode_percent in
  // "modes" and note in "actions".
  if (REGISTER_BUTTON_DEFAULTS[id].payment) return 'payment';
  return isModeButtonId(id) ? 'modes' : 'actions';
}

/**
 * These stay in the "actions" group, yet their text is sized with the payment buttons: group and
 * text zone divide the buttons differently.
 */
const SUBMIT_BUTTON_IDS: readonly RegisterButtonId[] = ['send_confirm', 'send', 'confirm'];

/**
 * Either result is a zone that registerTextSize accepts. For example, cash gets "actionButtons" by
 * its flag and send by the list, while coupon, with neither, gets "toolbar".
 */
export const registerButtonTextZone = (id: RegisterButtonId) =>
  REGISTER_BUTTON_DEFAULTS[id].payment || SUBMIT_BUTTON_IDS.includes(id) ? 'actionButtons' : 'toolbar';
