import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { FormNotice } from '../company-data/company-data';
import { accountQrDoneText, readAccountQr } from '../scanner/read-account-qr';
import type { CustomerFormPlace } from './customer-form-state';

interface Linked {
  notice: FormNotice;
  /** The customer as they are now, where the card changed something about them. */
  joined: CustomerRecord | null;
}

const failed = (text: string): Linked => ({ notice: { tone: 'danger', text }, joined: null });

/** Links a customer to the owner of a card. The cloud has to know them for that. */
export async function linkCard(
  { db, locationId, executor }: CustomerFormPlace,
  edited: CustomerRecord | null,
  token: string,
): Promise<Linked> {
  const read = (id: string) => onceDiskIsWell(() => readCustomer(db, locationId, id));
  // They may have left since the form was opened.
  const customer = edited && (await read(currentCustomerId(edited.id)));
  if (customer === null || customer.pending) {
    return failed('Salva il cliente e aspetta che parta, poi leggi la tessera.');
  }
  const reading = await readAccountQr(executor, db, { locationId, token, customerId: customer.id });
  if (reading.kind !== 'ok') return failed(reading.text);
  const name = customerLabel(customer, 'Il cliente');
  const text = accountQrDoneText(reading.outcome, name) ?? `${name}: la tessera era già collegata.`;
  const hasChanged = reading.outcome === 'merged' || reading.outcome === 'linked';
  return {
    notice: { tone: 'muted', text },
    joined: hasChanged ? await read(reading.customerId) : null,
  };
}
