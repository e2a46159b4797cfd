/*
 * Checks that marta still gets a non-empty contact list for one location when the snapshot holds
 * 20,000 customers.
 */
import { expect, it } from 'vitest';
import { LocationContactsDocument } from '../../../src/api/operations/customers/customers';
import { askAs } from '../ask-as';
import { createCloud } from '../cloud';
import { largeOsteria } from './large';

it('still knows whose every contact is', () => {
  const ask = askAs(createCloud(largeOsteria()), 'marta');
  expect(ask(LocationContactsDocument, { locationId: 'porto' }).data!.locationContacts).not.toEqual([]);
});
