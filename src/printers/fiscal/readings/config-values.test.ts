import { expect, it } from 'vitest';
import { parseConfigDateTime } from './config-values';

it.each(['2026-10-30T14:05', '2026-10-30T14:05:59.123'])('%s is a time to set a printer to', (text) => {
  expect(parseConfigDateTime(text)).toEqual({ year: 2026, month: 10, day: 30, hour: 14, minute: 5 });
});

it.each(['2026-10-30T14:05Z', '2026-10-30 14:05', '2026-10-30T24:00', '2026-13-01T10:00', '1999-12-31T10:00'])(
  '%s is none',
  (text) => expect(parseConfigDateTime(text)).toBeNull(),
);
