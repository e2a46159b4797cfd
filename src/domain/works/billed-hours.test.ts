import { expect, it } from 'vitest';
import { billedLineId } from './billed-hours';

const labour = { id: 'manodopera', hourly: true };
const driving = { id: 'viaggio', hourly: true };
const filter = { id: 'filtro', hourly: false };

it.each([
  ['the only service by the hour', [filter, labour], null, null, 'manodopera'],
  ['nothing where none is', [filter], 'filtro', null, null],
  ['nothing before somebody has chosen', [labour, driving], null, null, null],
  ['what they are on', [labour, driving], 'viaggio', null, 'viaggio'],
  ['what somebody chooses instead', [labour, driving], 'viaggio', 'manodopera', 'manodopera'],
  ['what is left when their service is gone', [driving], 'manodopera', null, 'viaggio'],
])('bills hours with %s', (_what, lines, workProductId, chosenId, expected) => {
  expect(billedLineId(lines, { workProductId }, chosenId)).toBe(expected);
});
