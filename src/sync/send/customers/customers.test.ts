import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { log } from '../../../platform/log';
import { syncCustomers } from '../../../store/catalogue/syncs/sync-customers';
import { syncContacts } from '../../../store/catalogue/syncs/sync-lists';
import { readAllAddresses } from '../../../store/customers/addresses';
import { readContactsOfCustomer } from '../../../store/customers/contacts';
import { emptyCustomerFields, type CustomerFields } from '../../../store/customers/customer-fields';
import { readCustomer, upsertLocalCustomerFields } from '../../../store/customers/customers';
import { readOrder } from '../../../store/orders/work-order';
import { doUpdateContact } from '../../gestures/customers/contacts-and-addresses';
import { doCreateLiteCustomer } from '../../gestures/customers/lite-customer';
import { doCreateCustomer, doUpdateCustomer } from '../../gestures/customers/save-customer';
import { doSetOrderCustomer } from '../../gestures/fulfilment/order-customer';
import { nextSendable } from '../../outbox/queue/next-sendable';
import { flaggedCommands, readCommand } from '../../outbox/queue/outbox-queries';
import { sendOne } from '../send-one';
import { openTillWithCloud, type TillWithCloud } from '../till-fixture';

const locationId = 'porto';
const GIULIA = 'cliente-1';
const HER_CODE = 'PRDGLI84E52D969I';

let till: TillWithCloud;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  till = openTillWithCloud();
  const marta = executorAs(till.cloud, 'marta');
  await syncCustomers(marta, till.db, locationId);
  await syncContacts(marta, till.db, locationId);
});

const seen = (id: string) => readCustomer(till.db, locationId, id)!;
const edit = (id: string, changes: Partial<CustomerFields>) =>
  doUpdateCustomer(till.db, locationId, id, { ...seen(id), ...changes });

/** Sends the oldest command and answers what became of it. */
async function sendNext() {
  const [head] = nextSendable(till.db);
  await sendOne(till.sender, till.db, head!);
  return readCommand(till.db, head!.id)!;
}

it('goes on showing an edit that the cloud has accepted', async () => {
  edit(GIULIA, { note: 'allergica', fiscalCode: null });
  doUpdateContact(till.db, { id: 'contatto-1', customerId: GIULIA, locationId, phone: '010 1' });
  await sendNext();
  await sendNext();
  expect(seen(GIULIA)).toMatchObject({ note: 'allergica', fiscalCode: null, isLite: true, origin: null });
  expect(readContactsOfCustomer(till.db, locationId, GIULIA)).toMatchObject([{ phone: '010 1', origin: null }]);
});

it('takes a customer for confirmed when the last edit is', async () => {
  edit(GIULIA, { note: 'one' });
  edit(GIULIA, { note: 'two' });
  await sendNext();
  expect(seen(GIULIA)).toMatchObject({ note: 'two', pending: true });
  await sendNext();
  expect(seen(GIULIA)).toMatchObject({ note: 'two', pending: false });
});

it('confirms a light customer with their phone and door', async () => {
  const name = { firstName: 'Ugo', lastName: 'Neri', companyName: null };
  const address = { street: 'Via Pré', houseNumber: null, postalCode: '16126', city: 'Genova', province: null };
  const { customerId } = doCreateLiteCustomer(till.db, { locationId, ...name, phone: '347 1', address });
  await sendNext();
  const isPending = [
    seen(customerId),
    ...readContactsOfCustomer(till.db, locationId, customerId),
    ...readAllAddresses(till.db, locationId),
  ].map(({ pending }) => pending);
  expect(isPending).toEqual([false, false, false]);
});

it('takes over the customer whom the cloud had already, and tells it what was typed', async () => {
  const fields = { ...emptyCustomerFields(), firstName: 'Giulia', lastName: 'Parodi', fiscalCode: HER_CODE };
  const typed = doCreateCustomer(till.db, {
    locationId,
    fields: { ...fields, pecEmail: 'giulia@pec.it', note: 'typed first' },
  });
  edit(typed, { note: 'then this' });
  edit(GIULIA, { nickname: 'Giù' });
  const orderId = till.open();
  doSetOrderCustomer(till.db, { orderId, locationId, customerId: typed });
  await sendNext();
  expect(readCustomer(till.db, locationId, typed)).toBeNull();
  expect(readOrder(till.db, orderId)?.customerId).toBe(GIULIA);
  const said = { pecEmail: 'giulia@pec.it', note: 'then this', nickname: 'Giù' };
  expect(seen(GIULIA)).toMatchObject({ ...said, pending: true });
  // A screen that was open all the while still has the old id.
  doUpdateCustomer(till.db, locationId, typed, { ...seen(GIULIA), legalCity: 'Genova' });
  while (nextSendable(till.db).length > 0) await sendNext();
  expect(seen(GIULIA)).toMatchObject({ ...said, legalCity: 'Genova', pending: false });
  expect(till.cloud.state.customers.get(GIULIA)).toMatchObject({ ...said, legalCity: 'Genova' });
});

it('shows why a customer was refused, and with whom they clash', async () => {
  edit('cliente-2', { fiscalCode: HER_CODE });
  expect(await sendNext()).toMatchObject({ state: 'flagged', lastError: 'customer_fiscal_duplicate: refused' });
  expect(seen('cliente-2')).toMatchObject({
    refusedRule: 'customer_fiscal_duplicate',
    conflicts: [{ id: GIULIA, locationId }],
  });
});

it('sends a refused record again as somebody has corrected it, and nothing typed beside it is lost', async () => {
  const fields = {
    ...emptyCustomerFields(),
    firstName: 'Ada',
    lastName: 'Riva',
    vatNumber: 'IT123',
    nickname: 'Adina',
  };
  const ada = doCreateCustomer(till.db, { locationId, fields });
  edit('cliente-2', { fiscalCode: HER_CODE, note: 'allergico' });
  for (const _ of [1, 2]) await sendNext();
  expect([seen(ada).refusedRule, seen('cliente-2').refusedRule]).toEqual([
    'vat_number_invalid',
    'customer_fiscal_duplicate',
  ]);
  edit(ada, { vatNumber: null });
  edit('cliente-2', { fiscalCode: null });
  expect(nextSendable(till.db).map(({ kind }) => kind)).toEqual(['createCustomer', 'updateCustomer']);
  for (const _ of [1, 2]) await sendNext();
  expect(till.cloud.state.customers.get(ada)).toMatchObject({ lastName: 'Riva', nickname: 'Adina', vatNumber: null });
  expect(till.cloud.state.customers.get('cliente-2')).toMatchObject({ note: 'allergico' });
  expect([seen(ada).refusedRule, seen('cliente-2').refusedRule]).toEqual([null, null]);
});

it('takes up what was corrected before the cloud had its say', async () => {
  edit('cliente-2', { fiscalCode: HER_CODE });
  edit('cliente-2', { fiscalCode: null, note: 'allergico' });
  const fields = { ...emptyCustomerFields(), firstName: 'Ada', lastName: 'Riva', vatNumber: 'IT123' };
  const ada = doCreateCustomer(till.db, { locationId, fields });
  edit(ada, { vatNumber: null });
  for (const _ of [1, 2, 3, 4]) await sendNext();
  expect([...nextSendable(till.db), ...flaggedCommands(till.db)]).toEqual([]);
  expect(till.cloud.state.customers.get(ada)).toMatchObject({ lastName: 'Riva', vatNumber: null });
  expect(till.cloud.state.customers.get('cliente-2')).toMatchObject({ note: 'allergico' });
});

it('lets a correction stand over all that was typed before it', async () => {
  edit(GIULIA, { vatNumber: 'IT456', note: 'allergica' });
  await sendNext();
  // The cloud knows her: what is typed anew comes to stand behind the edit that it has refused.
  const known = { ...emptyCustomerFields(), firstName: 'Giulia', lastName: 'Parodi', fiscalCode: HER_CODE };
  const typed = doCreateCustomer(till.db, { locationId, fields: { ...known, vatNumber: 'IT123', nickname: 'Giù' } });
  await sendNext();
  expect(readCustomer(till.db, locationId, typed)).toBeNull();
  edit(GIULIA, { vatNumber: null });
  while (nextSendable(till.db).length > 0) await sendNext();
  expect(flaggedCommands(till.db)).toEqual([]);
  const whole = { vatNumber: null, note: 'allergica', nickname: 'Giù' };
  expect([seen(GIULIA), till.cloud.state.customers.get(GIULIA)]).toMatchObject([whole, whole]);
});

it('sends a refused record again as the form shows it, although nothing was left to correct there', async () => {
  edit(GIULIA, { vatNumber: 'IT123', note: 'allergica' });
  await sendNext();
  // The office has seen to it.
  upsertLocalCustomerFields(till.db, {
    id: GIULIA,
    locationId,
    origin: 'server',
    kind: 'lite',
    fields: { ...seen(GIULIA), vatNumber: null },
  });
  edit(GIULIA, {});
  await sendNext();
  expect(flaggedCommands(till.db)).toEqual([]);
  expect(till.cloud.state.customers.get(GIULIA)).toMatchObject({ vatNumber: null, note: 'allergica' });
});

it('tries again what was refused for a reason that it does not know', async () => {
  edit(GIULIA, { note: 'new' });
  till.faults.next({ kind: 'refused', code: 'CUSTOMER_INVALID', rule: 'customer_too_tall' });
  expect(await sendNext()).toMatchObject({ state: 'pending', attempts: 1 });
  expect(seen(GIULIA).refusedRule).toBeNull();
});

it.each([
  { title: 'the catalogue takes over', inCatalogue: true, editedAgain: false, shown: { origin: null, note: null } },
  { title: 'a later edit stays', inCatalogue: true, editedAgain: true, shown: { pending: true, note: 'again' } },
  {
    title: 'a person has to look',
    inCatalogue: false,
    editedAgain: false,
    shown: { refusedRule: 'customer_has_documents' },
  },
])('gives up taking the tax id off a customer with documents: $title', async ({ inCatalogue, editedAgain, shown }) => {
  edit(GIULIA, { fiscalCode: null, note: 'first' });
  if (editedAgain) edit(GIULIA, { note: 'again' });
  if (!inCatalogue) till.db.run(`DELETE FROM catalog_entity WHERE kind = 'customer'`);
  till.faults.next({ kind: 'refused', code: 'CUSTOMER_INVALID', rule: 'customer_has_documents' });
  expect(await sendNext()).toMatchObject({ state: 'discarded' });
  expect(seen(GIULIA)).toMatchObject(shown);
});
