import { expect, it } from 'vitest';
import { DIGITAL_COPY_SCHEDULE } from '../../../printers/fiscal/makes';
import type { DigitalCopyResult } from '../../../printers/fiscal/readings/digital-receipts';
import { digitalCopyScheduleOf, nextDigitalCopyStep, resumePlan, type DigitalCopyStep } from './copy-schedule';

const NOT_READY: DigitalCopyResult = { kind: 'not_ready' };
const gaveUp = (reason: string): DigitalCopyStep => ({ kind: 'give_up', reason });
const fileOf = (base64: string): DigitalCopyResult => ({ kind: 'file', contentType: 'application/pdf', base64 });

it.each<[what: string, answer: DigitalCopyResult, vendor: 'epson' | 'ditron', attempt: number, step: DigitalCopyStep]>([
  ['not there yet', NOT_READY, 'epson', 0, { kind: 'retry', afterMs: 2000 }],
  ['never there', NOT_READY, 'epson', 8, gaveUp('la RT non ha consegnato la copia digitale in 9 minuti')],
  [
    'unreadable to the end',
    { kind: 'not_ready', detail: 'connessione chiusa' },
    'ditron',
    2,
    gaveUp('la RT non ha consegnato la copia digitale in 3 minuti (ultimo errore: connessione chiusa)'),
  ],
  ['kept by the printer', { kind: 'to_send' }, 'epson', 8, { kind: 'to_send' }],
  [
    'too large',
    fileOf('A'.repeat(1_398_104)),
    'epson',
    0,
    gaveUp('copia digitale di 1048578 byte, oltre il limite di 1 MB'),
  ],
])('knows what follows from a copy that is %s', (_what, answer, vendor, attempt, step) => {
  expect(nextDigitalCopyStep(answer, attempt, digitalCopyScheduleOf(vendor))).toEqual(step);
});

it('takes a file of up to a megabyte', () => {
  expect(nextDigitalCopyStep(fileOf('A'.repeat(1_398_100)), 0).kind).toBe('upload');
});

it.each([
  [-5000, { kind: 'resume', attempt: 0, waitMs: 2000 }],
  [20_000, { kind: 'resume', attempt: 4, waitMs: 12_000 }],
  [542_000, { kind: 'resume', attempt: 8, waitMs: 0 }],
  [542_001, { kind: 'expired' }],
  [Number.NaN, { kind: 'expired' }],
])('goes on after %i ms where the till left off', (elapsedMs, plan) => {
  expect(resumePlan(DIGITAL_COPY_SCHEDULE, elapsedMs)).toEqual(plan);
});
