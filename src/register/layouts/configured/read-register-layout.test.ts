import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import { openTillDb } from '../../../store/db/open-till';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import { readRegisterLayout } from './read-register-layout';

const layout = (size: string, ...pieces: string[]) =>
  JSON.stringify({
    version: 2,
    root: { children: pieces.map((type, place) => ({ type, x: 6 * place, y: 0, w: 6, h: 12 })) },
    appearance: { textSize: { general: size } },
  });
const OF_LOCATION = layout('S', 'menu', 'lines');

it.each<[string, { location?: string; till?: string; mode?: 'handheld' }, string | undefined]>([
  ['the location’s on a till without one of its own', { location: OF_LOCATION }, 'S'],
  ['the till’s before the location’s', { location: OF_LOCATION, till: layout('L', 'menu', 'lines') }, 'L'],
  [
    'the location’s on a handheld, whose till is another device',
    { location: OF_LOCATION, till: layout('L', 'menu', 'lines'), mode: 'handheld' },
    'S',
  ],
  ['the built-in one for a till whose own is broken', { location: OF_LOCATION, till: '{"version":' }, undefined],
  ['the built-in one for a layout that shows no lines', { location: layout('S', 'menu') }, undefined],
  ['the built-in one where nobody drew any', {}, undefined],
])('takes %s', (_what, { location, till, mode }, size) => {
  const db = openTillDb(':memory:');
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'bar', menuId: 'menu', mode });
  const rows = Object.entries({ location, 'terminal:bar': till }).flatMap(([id, json]) =>
    json === undefined ? [] : { id, payload: { json } },
  );
  replaceCatalog(db, 'registerLayout', 'porto', rows, '');
  expect(readRegisterLayout(db, 'porto')?.appearance?.textSize?.general).toBe(size);
});

it('opens the register whatever is stored', () => {
  const error = vi.spyOn(log, 'error').mockReturnValue();
  const db = openTillDb(':memory:');
  replaceCatalog(db, 'registerLayout', 'porto', [{ id: 'location', payload: { json: OF_LOCATION } }], '');
  db.run("UPDATE catalog_entity SET payload = 'torn'");
  expect([readRegisterLayout(db, 'porto'), error.mock.calls.length]).toEqual([null, 1]);
});
