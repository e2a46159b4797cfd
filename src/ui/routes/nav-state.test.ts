import { expect, test } from 'vitest';
import { focusedLeaf, menuVoiceOf, type NavRoute, type NavState } from './nav-state';

/** The pages of the stack, as the side drawer sees them. */
const drawer = (...pages: (string | NavRoute)[]): NavState => {
  const routes = pages.map((page) => (typeof page === 'string' ? { name: page } : page));
  return { routes: [{ name: 'Main', state: { routes } }] };
};
const service = (front: 'Floor' | 'Register'): NavRoute => ({
  name: 'Service',
  params: { screen: 'Floor' },
  state: { routes: [{ name: 'Floor' }, { name: 'Register' }], index: front === 'Floor' ? 0 : 1 },
});
const undrawn = (screen: string): NavRoute => ({ name: 'Service', params: { screen } });

test.each<[string, NavState | undefined, string, string]>([
  ['nothing yet', undefined, 'Home', 'Home'],
  ['a drawer without its stack', { routes: [{ name: 'Main' }] }, 'Home', 'Home'],
  ['an order over the list', drawer('Home', 'Orders', 'OrderSummary'), 'OrderSummary', 'Orders'],
  ['a table', drawer('Home', service('Register')), 'Register', 'Floor'],
  ['a counter order that was just opened', drawer('Home', undrawn('Register')), 'Register', 'Floor'],
  ['the floor that was just opened', drawer('Home', undrawn('Floor')), 'Floor', 'Floor'],
  ['a customer from a table', drawer('Home', service('Register'), 'Customer'), 'Customer', 'Floor'],
  ['a customer from a document', drawer('Home', 'Documents', 'Document', 'Customer'), 'Customer', 'Documents'],
  ['a customer from another customer', drawer('Home', 'Customers', 'Customer', 'Customer'), 'Customer', 'Customers'],
  ['a customer from nowhere', drawer('Customer'), 'Customer', 'Home'],
])('with %s in front', (_, state, page, voice) => {
  expect(focusedLeaf(state)).toBe(page);
  expect(menuVoiceOf(state)).toBe(voice);
});
