// "2,12350 # totale": the printer lists its counters and rates under numbers of their own.

const ENTRY = /^(\d+)\s*,([^#]*)/;

export interface Entry {
  number: number;
  value: string;
}

export const entriesIn = (lines: readonly string[]): Entry[] =>
  lines.flatMap((line) => {
    const [, number, value] = ENTRY.exec(line) ?? [];
    return number === undefined || value === undefined ? [] : [{ number: Number(number), value: value.trim() }];
  });

export function integerAt(entries: readonly Entry[], wanted: number): number | null {
  const found = entries.find(({ number, value }) => number === wanted && /^-?\d+$/.test(value));
  return found ? Number(found.value) : null;
}

const VAT_SLOTS = 8;

/** Null unless every slot is there. Those at zero aren't in use. */
export function vatRatesIn(entries: readonly Entry[]): { index: number; vatBasisPoints: number }[] | null {
  const rates = new Map<number, number>();
  for (const { number, value } of entries) {
    const [, whole, decimals] = /^(\d{1,2})\.(\d\d)$/.exec(value) ?? [];
    if (number > 900 && number <= 900 + VAT_SLOTS && whole !== undefined) {
      rates.set(number - 900, Number(whole) * 100 + Number(decimals));
    }
  }
  if (rates.size < VAT_SLOTS) return null;
  return Array.from(rates, ([index, vatBasisPoints]) => ({ index, vatBasisPoints }))
    .filter(({ vatBasisPoints }) => vatBasisPoints !== 0)
    .toSorted((a, b) => a.index - b.index);
}
