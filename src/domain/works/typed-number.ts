/** What a typed text may stand for: a point before three digits groups thousands for some, and begins decimals for others. */
export type TwoReadings = readonly [thousands: string, decimals: string];

const IN_GROUPS = /^(-?[1-9]\d{0,2})((?:\.\d{3})+)(?:,(\d+))?$/;

/**
 * A number as Italians type it, for whoever takes decimals with a point; a text that is no number stays as it is. `fits`
 * says which of two readings can be meant: where it can't decide, both are answered.
 */
export function readTyped(typed: string, fits: (decimal: string) => boolean): string | TwoReadings {
  const text = typed.trim();
  const [, first, groups = '', decimals] = IN_GROUPS.exec(text) ?? [];
  if (!first) return text.replace(',', '.');
  const thousands = first + groups.replaceAll('.', '');
  if (decimals) return `${thousands}.${decimals}`;
  if (groups.length > 4) return thousands;
  const readings = [thousands, text] as const;
  const fitting = readings.filter(fits);
  return fitting.length === 1 ? fitting[0]! : readings;
}

/** Written so that there is only one way to read it. */
export const plainNumber = (decimal: string): string =>
  decimal.includes('.') ? decimal.replace(/\.?0+$/, '').replace('.', ',') : decimal;

/** "«1.250» è 1250 o 1,25?" */
export const whichNumberText = (typed: string, [thousands, decimals]: TwoReadings): string =>
  `«${typed.trim()}» è ${plainNumber(thousands)} o ${plainNumber(decimals)}?`;
