import type { CommandKind } from '../../../domain/commands/command-kinds';
import { commandRecord, type CommandRecord } from './command-record';

interface Facts<Variables> {
  variables: Variables;
  occurredAt: string;
}

const ofCustomer =
  (kind: CommandKind) =>
  <Variables extends { id: string }>({ variables, occurredAt }: Facts<Variables>): CommandRecord =>
    inCustomerLane(kind, variables.id, occurredAt, variables);

const addedToCustomer =
  (kind: CommandKind) =>
  <Variables extends { customerId: string }>({ variables, occurredAt }: Facts<Variables>): CommandRecord =>
    inCustomerLane(kind, variables.customerId, occurredAt, variables);

// The cloud finds these by their own id and takes no customer beside it: the lane has to be told.
const belongingToCustomer =
  (kind: CommandKind) =>
  <Variables extends { id: string }>({
    customerId,
    variables,
    occurredAt,
  }: Facts<Variables> & { customerId: string }): CommandRecord =>
    inCustomerLane(kind, customerId, occurredAt, variables);

export const createCustomerCommand = ofCustomer('createCustomer');
export const updateCustomerCommand = ofCustomer('updateCustomer');
export const createLiteCustomerCommand = ofCustomer('createLiteCustomer');
export const setCustomerArchivedCommand = ofCustomer('setCustomerArchived');
export const createContactCommand = addedToCustomer('createContact');
export const createAddressCommand = addedToCustomer('createAddress');
export const updateContactCommand = belongingToCustomer('updateContact');
export const updateAddressCommand = belongingToCustomer('updateAddress');

function inCustomerLane(kind: CommandKind, customerId: unknown, occurredAt: string, variables: object): CommandRecord {
  if (typeof customerId !== 'string' || customerId === '') {
    throw new Error(`${kind}: the customer id is missing from the variables — there is no lane to queue it in`);
  }
  return commandRecord(kind, customerId, occurredAt, { ...variables });
}
