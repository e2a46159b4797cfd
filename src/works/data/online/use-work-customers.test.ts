import { expect, it } from 'vitest';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { withCompleted } from './use-work-customers';

it('asks for nothing that another page has told of a customer since, and forgets nothing that this one knows', () => {
  const customer = (id: string, lite: boolean) => ({ id, lite }) as WorkCustomerItem;
  const told = [customer('mario', true), customer('circolo', false), customer('lido', true)];
  const kept = [customer('mario', false), customer('circolo', true)];
  expect(withCompleted(told, kept).map(({ lite }) => lite)).toEqual([false, false, true]);
});
