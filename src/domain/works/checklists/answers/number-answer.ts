import type { FieldChecklistField } from '../../field-work';
import { readTyped, type TwoReadings } from '../../typed-number';
import { compareDecimals, parseDecimalInput } from '../decimals';

type Bounds = Pick<FieldChecklistField, 'min' | 'max'>;

export type NumberAnswerState =
  | { kind: 'empty' | 'invalid' | 'in_range' }
  | ({ kind: 'out_of_range' } & Bounds)
  /** Somebody has to say which number it is. */
  | { kind: 'two'; readings: TwoReadings };

function isWithin({ min, max }: Bounds, decimal: string): boolean {
  const isAbove = min === null || compareDecimals(decimal, min) >= 0;
  return isAbove && (max === null || compareDecimals(decimal, max) <= 0);
}

/** What somebody types, as the cloud writes decimals; null when it is none. The limits tell thousands from decimals. */
export function typedAnswer(bounds: Bounds, text: string): string | TwoReadings | null {
  const typed = readTyped(text, (decimal) => isWithin(bounds, decimal));
  return typeof typed === 'string' ? parseDecimalInput(typed) : typed;
}

/** A number that is being typed. One out of range is worth a warning, and is saved like any other. */
export function numberDraftState({ min, max }: Bounds, text: string): NumberAnswerState {
  if (!text.trim()) return { kind: 'empty' };
  const value = typedAnswer({ min, max }, text);
  if (value === null) return { kind: 'invalid' };
  if (typeof value !== 'string') return { kind: 'two', readings: value };
  return isWithin({ min, max }, value) ? { kind: 'in_range' } : { kind: 'out_of_range', min, max };
}

export function outOfRangeText(min: string | null, max: string | null, unit: string | null): string {
  const written = (bound: string) => bound.replace('.', ',');
  const end = unit ? ` ${unit}` : '';
  if (min !== null && max !== null) return `Fuori intervallo: atteso da ${written(min)} a ${written(max)}${end}`;
  return min === null
    ? `Fuori intervallo: atteso al massimo ${written(max ?? '')}${end}`
    : `Fuori intervallo: atteso almeno ${written(min)}${end}`;
}
