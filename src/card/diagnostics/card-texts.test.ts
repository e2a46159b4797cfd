/*
 * Pins down the Italian texts for charges and terminal states, above all where a fact is missing
 * or a code isn't known.
 */
import { expect, it } from 'vitest';
import type { CardTx } from '../ledger/card-tx';
import { outcomeText, resolutionText } from './card-tx-texts';
import { terminalDateTimeText, terminalStatusText } from './terminal-texts';

// An empty decline reason has to fall through to the result code, and a code without a text of its
// own is quoted as it is.
it.each<[Partial<CardTx>, string, string | null]>([
  [
    { state: 'approved', authCode: 'A1', resolvedBy: 'server' },
    'pagamento autorizzato · aut. A1',
    'detto dal server (Nexi cloud)',
  ],
  [{ state: 'declined', declineReason: '', resultCode: '05' }, 'carta non presente', null],
  [{ state: 'declined', resultCode: '77' }, 'rifiutato, esito «77»', null],
  // Nobody was asked about a charge that never went out.
  [{ state: 'aborted', resolvedBy: 'operator', resolvedAt: 'now' }, 'annullata prima di partire', null],
  [{ state: 'unknown', unknownReason: null }, 'non sappiamo com’è andata', null],
])('tells how %o ended', (facts, outcome, resolution) => {
  // The facts are spread last, so a case overrides these defaults.
  const tx = { kind: 'payment', resolvedBy: null, resolvedAt: null, ...facts } as CardTx;
  expect([outcomeText(tx), resolutionText(tx)]).toEqual([outcome, resolution]);
});

it('warns of every terminal that isn’t ready to charge, also by a code of its own', () => {
  // "2" is the operative state, "3" a known state with a warning, and "9" isn't a known one at
  // all.
  const warned = ['2', '3', '9'].map((code) => terminalStatusText(code).warning !== null);
  expect(warned).toEqual([false, true, true]);
  // Eight digits don't fit the pattern, so that text comes back unchanged.
  expect(['2312261305', '23122613'].map(terminalDateTimeText)).toEqual(['23/12/26 13:05', '23122613']);
});
