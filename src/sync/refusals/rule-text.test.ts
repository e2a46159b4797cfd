import { expect, it } from 'vitest';
import { keypadBlockText, ruleText } from './rule-text';

it.each([
  [null, ''],
  ['', ''],
  ['order_not_open', "L'ordine è stato chiuso altrove: non accetta più modifiche."],
  ['segment_end_before_start', "L'ora di fine deve essere successiva a quella di inizio."],
  ['order_already_paid', 'Questo ordine ha già un incasso.'],
  [
    'a_rule_of_tomorrow',
    'Brimel lo ha rifiutato, e questa versione della cassa non sa dire perché: chiedi all’ufficio.',
  ],
])('explains %j as "%s"', (rule, text) => {
  expect(ruleText(rule)).toBe(text);
});

it("knows the keypad's own reasons from refusals", () => {
  expect(keypadBlockText('busy')).toBe('Un attimo: la cassa sta scrivendo.');
  expect(keypadBlockText('order_not_open')).toBeUndefined();
});
