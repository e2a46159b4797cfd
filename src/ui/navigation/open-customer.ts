import { StackActions } from '@react-navigation/native';
import { usePosNavigation } from './use-pos-navigation';

/** One customer card is enough: an open one comes back with the new customer, and what lay above it goes. */
export function openCustomerAction(routes: readonly { name: string }[], customerId: string) {
  const open = routes.some(({ name }) => name === 'Customer') ? StackActions.popTo : StackActions.push;
  return open('Customer', { customerId });
}

export function useOpenCustomer(): (customerId: string) => void {
  const navigation = usePosNavigation();
  return (customerId) => navigation.dispatch(openCustomerAction(navigation.getState().routes, customerId));
}
