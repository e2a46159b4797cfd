import { expect, test } from 'vitest';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { DISK_TEXT, DiskError } from '../../store/db/disk-error';
import { NETWORK_ERROR_TEXT, PERMISSION_DENIED_TEXT, SERVER_REFUSED_TEXT, workErrorText } from './work-error-text';

const refused = (code: string, extensions = {}, message = 'refused') =>
  new GraphqlRequestError(message, { code, extensions, serverAnswered: true });
const rule = (name: string, details?: object) => refused('WORK_VALIDATION_ERROR', { rule: name, details });

test.each<[string, unknown, string]>([
  ['decimals', rule('invalid_quantity', { maxDecimals: 2 }), 'In questa unità la quantità ha al massimo 2 decimali.'],
  ['a quantity', rule('invalid_quantity'), 'La quantità non è valida.'],
  [
    'what a work lacks',
    rule('work_close_incomplete', { missing: ['notes', 'altro', 'hours', 'customer'] }),
    'Mancano cliente, orari e note: completa e premi di nuovo «Fatto».',
  ],
  [
    'nothing known that a work lacks',
    rule('work_close_incomplete', { missing: ['altro'] }),
    'Per chiudere manca ancora qualcosa: completa e premi di nuovo «Fatto».',
  ],
  [
    'a field and two assets',
    rule('work_checklist_incomplete', { missingFieldIds: ['a'], missingAssetIds: ['b', 'c'] }),
    'Mancano 1 risposta obbligatoria e 2 beni da scansionare: completa e segna di nuovo come fatto.',
  ],
  [
    'a customer that is gone, to whom only their own are shown',
    refused('PERMISSION_DENIED', { permission: 'workSelf.customerRead [customerId]' }),
    'Questo cliente non esiste più in questa sede. Riapri la scelta del cliente.',
  ],
  ['a missing right', refused('PERMISSION_DENIED', { permission: 'work.write' }), PERMISSION_DENIED_TEXT],
  [
    'a rule under a code that carries none',
    refused('BAD_USER_INPUT', { rule: 'fiscal_identifier_required' }),
    SERVER_REFUSED_TEXT,
  ],
  ['what is still in use', refused('DELETE_BLOCKED', { rule: 'not_archived' }), 'Archivialo prima di eliminarlo.'],
  ['a server without time', new GraphqlRequestError('HTTP 503', { httpStatus: 503 }), NETWORK_ERROR_TEXT],
  ['no network', new TypeError('Network request failed'), NETWORK_ERROR_TEXT],
  ['a full disk', new DiskError('database or disk is full'), DISK_TEXT],
])('%s is told in one sentence', (_, error, text) => {
  expect(workErrorText(error)).toBe(text);
});
