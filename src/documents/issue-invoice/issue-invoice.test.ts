import { expect, it, vi } from 'vitest';
import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import { forgetInvoiceFailure, invoiceAttempts, issueInvoice, UNANSWERED } from './issue-invoice';

it('sends a customer one invoice at a time, and keeps what went wrong for whoever had closed the sheet', async () => {
  const fails: ((error: Error) => void)[] = [];
  const execute = vi.fn(() => new Promise<never>((_, reject) => fails.push(reject)));
  const cloud = { execute } as unknown as GraphqlExecutor;
  const selection = { customerId: 'sturla', paymentIds: ['a'] };
  const issue = () => issueInvoice(cloud, { locationId: 'porto', selection, seriesId: null, send: true });
  const attempt = () => invoiceAttempts.get().get('sturla');

  const first = issue();
  forgetInvoiceFailure('sturla');
  expect(await issue()).toBe(null);
  expect(fails).toHaveLength(1);
  const isLost = new GraphqlRequestError('no answer', { timedOut: true });
  fails[0]!(isLost);
  await vi.waitFor(() => fails[1]!(isLost));
  expect(await first).toBe(false);
  expect(attempt()).toEqual({ isRunning: false, error: UNANSWERED });
  forgetInvoiceFailure('sturla');
  expect(attempt()).toEqual({ isRunning: false, error: null });

  // Whoever tries again without looking sends no second one.
  void issue();
  const commands = execute.mock.calls.map((call: unknown[]) => JSON.stringify(call[2]));
  expect(commands).toEqual([commands[0], commands[0], commands[0]]);
});
