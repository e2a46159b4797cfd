import { expect, test } from 'vitest';
import { sdiCodeProblem, sdiRecipientCodeFor } from './sdi-recipient';

test.each([
  ['0000000', 'DE', 'XXXXXXX'],
  [' ', 'it', '0000000'],
  [null, null, '0000000'],
  [' abc1234 ', 'DE', 'ABC1234'],
])('the invoice of a customer with the code %j in %j goes to %s', (code, country, recipient) => {
  expect(sdiRecipientCodeFor(code, country)).toBe(recipient);
});

test.each([
  ['abc1234', false, undefined, null],
  ['abc1234', true, undefined, 'sdi_code_invalid'],
  ['abc123', true, undefined, null],
  ['abc123', false, undefined, 'sdi_code_invalid'],
  ['abc12 ', false, 'ABC12', null],
  [' ', false, 'ABC1234', null],
])('%j (public administration: %s) typed over %j: %s', (code, isPa, stored, problem) => {
  expect(sdiCodeProblem(code, isPa, stored)).toBe(problem);
});
