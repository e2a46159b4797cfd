import { expect, it } from 'vitest';
import { proposedWindow } from './proposed-window';

it('plans a work that is made late in the evening for the first hours of the next day', () => {
  expect(proposedWindow('2026-03-07T22:30:00.000Z', 'Europe/Rome')).toEqual({
    start: { day: '2026-03-08', minutes: 0 },
    end: { day: '2026-03-08', minutes: 120 },
  });
  expect(proposedWindow('2026-03-07T22:30:00.000Z', 'Europe/Rome', '2026-04-02')).toEqual({
    start: { day: '2026-04-02', minutes: 540 },
    end: { day: '2026-04-02', minutes: 660 },
  });
});
