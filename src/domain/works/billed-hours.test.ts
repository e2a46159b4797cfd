import { expect, it } from 'vitest';
import { billedLineId } from './billed-hours';

const labour = { id: 'manodopera', hourly: true, quantityMode: 'from_segments' } as const;
const driving = { ...labour, id: 'viaggio' };
/** What is beyond a package of hours stands on a line of its own. */
const beyond = { ...labour, id: 'oltre', quantityMode: 'manual' } as const;
const filter = { ...beyond, id: 'filtro', hourly: false };

it.each([
  ['the only service by the hour', [filter, labour], null, null, 'manodopera'],
  ['nothing where none is', [filter], 'filtro', null, null],
  ['nothing before somebody has chosen', [labour, driving], null, null, null],
  ['what they are on', [labour, driving], 'viaggio', null, 'viaggio'],
  ['what somebody chooses instead', [labour, driving], 'viaggio', 'manodopera', 'manodopera'],
  ['the line that is counted, beside one with a fixed quantity', [labour, beyond], null, null, 'manodopera'],
  ['no line whose quantity is fixed', [beyond], null, null, null],
  ['a fixed one that somebody has put them on', [labour, beyond], 'oltre', null, 'oltre'],
  ['what is left when their service is gone', [driving], 'manodopera', null, 'viaggio'],
])('bills hours with %s', (_what, lines, workProductId, chosenId, expected) => {
  expect(billedLineId(lines, { workProductId }, chosenId)).toBe(expected);
});
