import { useState } from 'react';

/** The record of the last drawing for as long as a new one says the same, so that memoised parts see no change. */
export function useSame<Facts extends object>(next: Facts): Facts {
  const [held, hold] = useState(next);
  const fields = Object.keys(next) as (keyof Facts)[];
  if (fields.every((field) => next[field] === held[field])) return held;
  hold(next);
  return next;
}
