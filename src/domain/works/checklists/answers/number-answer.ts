import type { FieldChecklistField } from '../../field-work';
import { compareDecimals, parseDecimalInput } from '../decimals';

type Bounds = Pick<FieldChecklistField, 'min' | 'max'>;

export type NumberAnswerState = { kind: 'empty' | 'invalid' | 'in_range' } | ({ kind: 'out_of_range' } & Bounds);

/** A number that is being typed. One out of range is worth a warning, and is saved like any other. */
export function numberDraftState({ min, max }: Bounds, text: string): NumberAnswerState {
  if (!text.trim()) return { kind: 'empty' };
  const value = parseDecimalInput(text);
  if (value === null) return { kind: 'invalid' };
  const outside =
    (min !== null && compareDecimals(value, min) < 0) || (max !== null && compareDecimals(value, max) > 0);
  return outside ? { kind: 'out_of_range', min, max } : { kind: 'in_range' };
}

export function outOfRangeText(min: string | null, max: string | null, unit: string | null): string {
  const written = (bound: string) => bound.replace('.', ',');
  const end = unit ? ` ${unit}` : '';
  if (min !== null && max !== null) return `Fuori intervallo: atteso da ${written(min)} a ${written(max)}${end}`;
  return min === null
    ? `Fuori intervallo: atteso al massimo ${written(max ?? '')}${end}`
    : `Fuori intervallo: atteso almeno ${written(min)}${end}`;
}
