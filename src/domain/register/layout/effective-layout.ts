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
  const layout = parseRegisterLayoutTolerant(withCouponButton(hasOwn ? terminalLayouts[terminalId] : locationLayout));
  return layout && withCouponInNarrow(layout);
}
