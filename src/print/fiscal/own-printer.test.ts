/*
 * Gives one till two simulated printers, a shared one and one of its own, and checks that trouble
 * at the shared one still shows. Receipts paid at another terminal go through the ledger into the
 * queue, and the outcome is read from the trouble label and the queue's snapshot.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { adapterOf, createPaperRt } from '../closure/closure-fixtures';
import { createPrintStack, type PrintStack } from '../stack/print-stack';
import { newFiscalTill, receiptOf, TILL } from './fiscal-fixtures';

let stack: PrintStack;
afterEach(() => {
  stack.stop();
  vi.restoreAllMocks();
});

it.each([
  ['waits for its Z', { needsClosure: true }, { label: '«shared» non stampa', unreachable: false }],
  ['is off', { isOff: true }, { label: undefined, unreachable: true }],
])('tells the hub, which has a printer of its own, that the shared one %s', async (_what, state, told) => {
  vi.spyOn(log, 'info').mockReturnValue();
  const printers = { shared: Object.assign(createPaperRt(), state), own: createPaperRt() };
  const db = newFiscalTill([{ id: 'shared' }, { id: 'own', terminalId: TILL.terminalId }]);
  stack = createPrintStack(db, TILL.locationId, TILL.terminalId, {
    send: async () => ({ ok: true }),
    createAdapter: () => adapterOf(({ id }) => printers[id as keyof typeof printers]),
  });
  for (const id of ['first', 'next']) {
    const { payload, ...job } = receiptOf(id);
    // Paid at another terminal, so that the receipts concern the shared printer and not the till's
    // own, which is in order.
    const paidElsewhere = JSON.stringify({ ...JSON.parse(payload), paymentTerminalId: 'bar' });
    const receipt = { ...job, payload: paidElsewhere, jobAt: new Date().toISOString() };
    stack.ledger.upsertQueued(receipt);
    // Not waiting for the outcome matters here: neither printer state lets the shared one print.
    await stack.queue.enqueue(receipt, { waitForOutcome: false });
  }
  const saying = () => ({
    label: stack.fiscalTrouble()?.label,
    unreachable: stack.queue.snapshot().fiscal.unreachable,
  });
  await vi.waitFor(() => expect(saying()).toEqual(told));
});
