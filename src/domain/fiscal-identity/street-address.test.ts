import { expect, test } from 'vitest';
import { splitStreetAndHouseNumber } from './street-address';

test.each([
  [' Via Roma 10 ', 'Via Roma', '10'],
  ['Via Roma, 10/B', 'Via Roma', '10/B'],
  ['Via Roma 10 b', 'Via Roma', '10b'],
  ['Corso Italia 5 / 3', 'Corso Italia', '5/3'],
  ['Via Roma 10A/2', 'Via Roma', '10A/2'],
  ['Viale 2 Giugno 15', 'Viale 2 Giugno', '15'],
  ['Via 4 Novembre', 'Via 4 Novembre', null],
  ['Via Roma10', 'Via Roma10', null],
  ['10', '10', null],
  ['', '', null],
])('%j', (line, street, houseNumber) => {
  expect(splitStreetAndHouseNumber(line)).toEqual({ street, houseNumber });
});
