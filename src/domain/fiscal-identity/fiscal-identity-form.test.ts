import { expect, test } from 'vitest';
import { pecEmailProblem } from './fiscal-identity-form';

test.each([
  [' bar@pec.it ', undefined, null],
  ['bar@pec', 'bar@pec', null],
  ['Bar@pec', 'bar@pec', 'pec_email_invalid'],
  ['bar@bar@pec.it', undefined, 'pec_email_invalid'],
  ['il bar@pec.it', undefined, 'pec_email_invalid'],
])('%j typed over %j: %s', (pecEmail, stored, problem) => {
  expect(pecEmailProblem(pecEmail, stored)).toBe(problem);
});
