import { isRecord, type JsonObject } from '../../json';
import { withCouponButton, withCouponInNarrow } from './document/coupon-button';
import { parseRegisterLayoutTolerant } from './document/parse-layout';
import type { RegisterLayout } from './register-layout';

export interface RegisterLayoutSources {
  /** Parsed JSON, null where there is none or the text is broken. */
  locationLayout: unknown;
  terminalLayouts: Readonly<Record<string, unknown>>;
  terminalId: string | null;
  /** A handheld's till is its mother till, whose layout is drawn for a large screen. */
  handheld: boolean;
}

/** The layout that a till draws; null when it draws the built-in ones. */
export function effectiveRegisterLayout(sources: RegisterLayoutSources): RegisterLayout | null {
  const { locationLayout, terminalLayouts, terminalId, handheld } = sources;
  const hasOwn = !handheld && terminalId !== null && Object.hasOwn(terminalLayouts, terminalId);
  const drawn = hasOwn ? terminalLayouts[terminalId] : locationLayout;
  const layout = parseRegisterLayoutTolerant(withCouponButton(drawn));
  return layout && !hasLostItsUse(drawn, layout) ? withCouponInNarrow(layout) : null;
}

const DUTIES: readonly ((node: JsonObject) => boolean)[] = [
  ({ id }) => id === 'card' || id === 'cash' || id === 'checkout',
  ({ type, id }) => type === 'send' || id === 'send' || id === 'send_confirm',
];

/** One fault can take every button with it that collects money, or that sends. Then the till's own register serves better. */
const hasLostItsUse = (drawn: unknown, read: RegisterLayout) =>
  DUTIES.some((duty) => holdsOnCounter(drawn, duty) && !holdsOnCounter(read, duty));

const holdsOnCounter = (value: unknown, isMeant: (node: JsonObject) => boolean): boolean => {
  if (Array.isArray(value)) return value.some((one) => holdsOnCounter(one, isMeant));
  if (!isRecord(value)) return false;
  const { narrow: _phone, ...counter } = value;
  return isMeant(value) || Object.values(counter).some((one) => holdsOnCounter(one, isMeant));
};
