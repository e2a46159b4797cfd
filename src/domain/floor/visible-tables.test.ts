import { expect, test } from 'vitest';
import { visibleTables } from './visible-tables';

test('a table shows while it and its floor are laid, or while somebody sits at it', () => {
  const never = [{ daysOfWeek: [] }];
  const table = (id: string, floorId: string | null, schedule: typeof never | null = null) => ({
    id,
    floorId,
    schedule,
  });
  const tables = [
    table('hall', 'open'),
    table('stored away', 'open', never),
    table('terrace', 'closed'),
    table('terrace, seated', 'closed', never),
    table('no floor', null),
    table('unknown floor', 'new'),
  ];
  const floors = [
    { id: 'open', schedule: null },
    { id: 'closed', schedule: never },
  ];
  const visible = visibleTables(tables, floors, Date.UTC(2026, 0, 5), 'Europe/Rome', new Set(['terrace, seated']));
  expect(visible.map(({ id }) => id)).toEqual(['hall', 'terrace, seated', 'no floor', 'unknown floor']);
});
