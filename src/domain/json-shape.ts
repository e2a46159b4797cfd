import { isRecord } from './json';

// What a value from outside has to be made of before anybody relies on it.

export type Shape = (value: unknown) => boolean;

export const isText = (value: unknown): value is string => typeof value === 'string';
/** Null for an empty one. */
export const filledText = (value: unknown): string | null => (isText(value) && value !== '' ? value : null);

export function instantText(value: unknown): string | null {
  const text = filledText(value);
  return text !== null && !Number.isNaN(Date.parse(text)) ? text : null;
}

export const isNumber: Shape = (value) => typeof value === 'number';
export const isFlag: Shape = (value) => typeof value === 'boolean';

export const orNull =
  (shape: Shape): Shape =>
  (value) =>
    value === null || shape(value);

export const orAbsent =
  (shape: Shape): Shape =>
  (value) =>
    value === undefined || shape(value);

export const listOf =
  (shape: Shape): Shape =>
  (value) =>
    Array.isArray(value) && value.every(shape);

/** Other members may stand beside these. */
export const recordOf =
  <Members extends object>(members: Record<keyof Members, Shape>): Shape =>
  (value) =>
    isRecord(value) && Object.entries<Shape>(members).every(([name, shape]) => shape(value[name]));
