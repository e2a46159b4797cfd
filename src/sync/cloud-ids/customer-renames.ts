import { onePerApp } from '../../platform/app-memory';
import type { CommandRecord } from '../outbox/commands/command-record';

/** Where a command's variables name a customer; the other kinds name none. */
export const CUSTOMER_ID_PATH: Readonly<Partial<Record<string, '$.id' | '$.customerId'>>> = {
  createCustomer: '$.id',
  updateCustomer: '$.id',
  createLiteCustomer: '$.id',
  promoteCustomer: '$.id',
  setCustomerArchived: '$.id',
  recordPayment: '$.customerId',
  createContact: '$.customerId',
  createAddress: '$.customerId',
  setOrderPickup: '$.customerId',
  setOrderCustomer: '$.customerId',
};

// Screens go on holding the till's own id after the cloud has replaced it. A restart forgets them and these together.
const renamesHere = onePerApp(() => new Map<string, string>());

/** To be called once the transaction that changed the tables has committed. */
export function rememberCustomerRename(from: string, to: string): void {
  renamesHere().set(from, to);
}

export function currentCustomerId(customerId: string): string {
  const renames = renamesHere();
  let current = customerId;
  // No chain is longer than the map, so a circle ends too.
  for (let steps = renames.size; steps > 0; steps--) {
    const next = renames.get(current);
    if (next === undefined) break;
    current = next;
  }
  return current;
}

/** The command as it would be if its gesture had known the customer's present id. */
export function followCustomerRenames(command: CommandRecord): CommandRecord {
  if (renamesHere().size === 0) return command;
  const { orderId, waitsForLane } = command;
  return {
    ...command,
    orderId: orderId && currentCustomerId(orderId),
    waitsForLane: waitsForLane && currentCustomerId(waitsForLane),
    variables: followInVariables(command),
  };
}

function followInVariables({ kind, variables }: CommandRecord): CommandRecord['variables'] {
  const member = CUSTOMER_ID_PATH[kind]?.slice('$.'.length);
  const customerId = member && variables[member];
  return member && typeof customerId === 'string'
    ? { ...variables, [member]: currentCustomerId(customerId) }
    : variables;
}
