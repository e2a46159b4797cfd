import { expect, test } from 'vitest';
import {
  joinVatNumber,
  splitVatNumber,
  vatFieldView,
  vatNumberAfterBodyEdit,
  type VatPrefixChoice,
} from './vat-number-field';

test.each([
  ['IT 012 345', 'IT', '012345'],
  ['CHE-123', 'OTHER', 'CHE123'],
  ['0123', 'IT', '0123'],
  [' ', 'IT', ''],
])('%j shows as %s and %j', (stored, prefix, body) => {
  expect(splitVatNumber(stored)).toEqual({ prefix, body });
});

test.each<[VatPrefixChoice, string, string]>([
  ['DE', '12 34', 'DE1234'],
  ['OTHER', 'CHE-123', 'CHE123'],
  ['DE', ' ', ''],
])('%s and %j are stored as %j', (prefix, body, vatNumber) => {
  expect(joinVatNumber(prefix, body)).toBe(vatNumber);
});

test.each<[name: string, VatPrefixChoice, body: string, previous: string, vatNumber: string]>([
  ['another country pasted', 'IT', 'DE 123456789', '', 'DE123456789'],
  ['the same typed', 'IT', 'DE123456789', 'DE12345678', 'ITDE123456789'],
  ['a country outside the EU pasted', 'IT', 'CH123456', '', 'ITCH123456'],
  ['its own prefix pasted', 'IT', 'IT12345678903', '', 'IT12345678903'],
  ['its own prefix typed to the end', 'IT', 'IT12345678903', 'IT1234567890', 'IT12345678903'],
  ['its own prefix on the way', 'IT', 'IT1', 'IT', 'ITIT1'],
  ['its own prefix pasted with a wrong number', 'IT', 'IT123', '', 'IT123'],
  ['a body that begins like the prefix', 'FR', 'FR123456789', '', 'FRFR123456789'],
  ['a foreign number', 'OTHER', 'DE 1', '', 'DE1'],
])('%s', (_name, prefix, body, previous, vatNumber) => {
  expect(vatNumberAfterBodyEdit(prefix, body, previous)).toBe(vatNumber);
});

test.each<[string, VatPrefixChoice | null, VatPrefixChoice, string]>([
  ['', 'DE', 'DE', ''],
  ['DE123', null, 'DE', '123'],
  ['DE123', 'FR', 'DE', '123'],
  ['che-123', 'OTHER', 'OTHER', 'che-123'],
])('%j with %j picked', (stored, picked, prefix, body) => {
  expect(vatFieldView(stored, picked)).toEqual({ prefix, body });
});
