import { requireCents } from '../../domain/money/cents';
import { vatBreakdownFromGross } from '../../domain/money/vat';

/** Both are written as decimal numbers with a point. */
export interface RecipeLine {
  quantity: string;
  /** Cents for one unit of the quantity; null for an ingredient without a price. */
  unitCost: string | null;
}

export interface RecipeCost {
  /** Null when no ingredient has a price. */
  costCents: number | null;
  missingPrices: number;
}

const QUANTITY_DECIMALS = 3;
const UNIT_COST_DECIMALS = 4;
const ONE_CENT = 10_000_000n;

/** The ingredients are summed exactly and rounded once, halves away from zero. */
export function recipeCostCents(lines: readonly RecipeLine[]): RecipeCost {
  let cost = 0n;
  let missingPrices = 0;
  for (const { quantity, unitCost } of lines) {
    if (unitCost === null) missingPrices++;
    else cost += parseScaled(quantity, QUANTITY_DECIMALS) * parseScaled(unitCost, UNIT_COST_DECIMALS);
  }
  if (lines.length > 0 && missingPrices === lines.length) return { costCents: null, missingPrices };

  const half = ONE_CENT / 2n;
  const costCents = Number((cost < 0n ? cost - half : cost + half) / ONE_CENT);
  if (!Number.isSafeInteger(costCents)) throw new RangeError('recipe cost exceeds a safe integer');
  return { costCents, missingPrices };
}

/** The number without its point: "1.5" with three decimals is 1500. */
function parseScaled(text: string, decimals: number): bigint {
  const match = /^(-?\d+)(?:\.(\d+))?$/.exec(text.trim());
  if (!match) throw new RangeError(`not a decimal: ${text}`);
  const [, whole, fraction = ''] = match;
  if (fraction.length > decimals) throw new RangeError(`more than ${decimals} decimals: ${text}`);
  return BigInt(whole! + fraction.padEnd(decimals, '0'));
}

/** What a sale leaves over the cost of the product. */
export function marginCents(grossCents: number, vatRatePercent: number, costCents: number): number {
  requireCents(costCents, 'costCents');
  return vatBreakdownFromGross(grossCents, vatRatePercent).netCents - costCents;
}
