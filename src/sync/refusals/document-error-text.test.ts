import { expect, it } from 'vitest';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { blockedRuleText, documentErrorText, documentsErrorTitle } from './document-error-text';
import { NETWORK_ERROR_TEXT, SERVER_REFUSED_TEXT } from './work-error-text';

const refused = (code: string, rule?: string) =>
  new GraphqlRequestError('', { code, extensions: { code, rule }, serverAnswered: true });

it.each([
  [refused('WORK_INVOICE_VALIDATION_ERROR', 'work_invoice_selection_empty'), 'Nessun ordine selezionato.'],
  [refused('INVOICE_SEARCH_VALIDATION_ERROR', 'work_invoice_through_invalid'), 'La data non è valida.'],
  [refused('WORK_INVOICE_VALIDATION_ERROR', 'brand_new'), SERVER_REFUSED_TEXT],
  [refused('OTHER', 'work_invoice_selection_empty'), SERVER_REFUSED_TEXT],
  [new GraphqlRequestError('', { timedOut: true }), NETWORK_ERROR_TEXT],
])('%o: %s', (failure, text) => {
  expect(documentErrorText(failure)).toBe(text);
});

it('tells a refusal from a missing network', () => {
  expect(documentsErrorTitle(refused('PERMISSION_DENIED'))).toBe('Non riesco a leggere i documenti');
  expect(documentsErrorTitle(new Error('fetch failed'))).toBe('Serve la rete');
  expect(blockedRuleText('brand_new')).toBe('Non si può fatturare ora: chiedi all’ufficio.');
});
