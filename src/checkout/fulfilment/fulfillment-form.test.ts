/*
 * Drives the fulfilment form against a fresh till database and checks what ends up in the order
 * row and in the outbox of queued commands. Each test opens a form over an order, changes its
 * draft or goes through the customer pages, then ends with save() or keep() and reads the stored
 * order back. Writing the same order again after the form is open plays the part of another till,
 * because the form compares the stored order with what it read at the start. The database is
 * shared by everything within one test, so orders, contacts and gestures pile up there until the
 * next test begins.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogDeliveryZone } from '../../store/catalogue/records';
import { downloadAddresses, downloadContacts, downloadCustomers } from '../../store/customers/customer-fixtures';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder, type WorkOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { queuedGestures } from '../../sync/gestures/gesture-fixtures';
import {
  askEditCustomer,
  askNewAddress,
  askNewCustomer,
  createCustomer,
  saveAddress,
  saveCustomer,
  saveNewAddress,
  askEditAddress,
} from './customer-pages';
import { addressTextOf, chooseZoneManually, goTo, typeAddress, type FulfillmentDraft } from './fulfillment-draft';
import { FulfillmentForm } from './fulfillment-form';
import { minuteOfSlot } from './time/pickup-time';
import { stepClock } from './time/schedule';

const HOME = { street: 'Via Roma', houseNumber: '1', postalCode: '16121', city: 'Genova', province: 'GE', label: null };
/**
 * What both zones share. Their postal codes overlap on purpose: 16121 belongs to Centro alone,
 * 16129 to Colli alone, and 16126 to both, so it can't decide between them.
 */
const ZONE = { minOrderCents: 1500, extraMinutes: 0, sortOrder: 0, archivedAt: null, vatRate: 10 };
const ZONES: CatalogDeliveryZone[] = [
  { ...ZONE, id: 'centre', name: 'Centro', postalCodes: ['16121', '16126'], deliveryFeeCents: 200 },
  { ...ZONE, id: 'hills', name: 'Colli', postalCodes: ['16129', '16126'], deliveryFeeCents: 350 },
];

/**
 * Replaced before each test, so a trigger or a customer that one test adds can't reach the next.
 */
let db: LocalDb;
beforeEach(() => {
  // Failed writes are logged by attempt(), and some tests make a write fail; this keeps their
  // output quiet.
  vi.spyOn(log, 'error').mockReturnValue();
  db = newTillDb();
  downloadCustomers(db, { id: 'rossi', firstName: 'Anna', lastName: 'Rossi' });
  downloadContacts(db, { id: 'mobile', customerId: 'rossi', phone: '347 1' });
  downloadAddresses(db, { ...HOME, id: 'home', customerId: 'rossi' });
  replaceCatalog(
    db,
    'deliveryZone',
    'trattoria',
    ZONES.map((payload) => ({ id: payload.id, payload })),
    '',
  );
});

/** The window over an order that is brought to somebody, unless told otherwise. */
function open(facts: Partial<WorkOrder> = {}, customerId: string | null = null) {
  // Always the same id: a second open() in one test works on the order 'order' again, with a new
  // form over it.
  addOrder(db, 'order', { tableId: null, channel: 'delivery', ...facts });
  const onSaved = vi.fn();
  const host = {
    db,
    order: readOrder(db, 'order')!,
    totalCents: 1000,
    // The form asks for this id only while it writes. A null here would make write() throw, and
    // the save would fail.
    orderToFill: () => 'order',
    onQueued: vi.fn(),
    onSaved,
  };
  const form = new FulfillmentForm({ customerId, notice: null }, host);
  // Has to be read again after each change, since edit() puts a new draft object in the state
  // instead of altering the old one.
  const draft = () => form.state.get().draft;
  // The facts are those of the draft before this typing; typeAddress returns the changes, and
  // edit() lays them over the draft.
  const type = (typed: Parameters<typeof typeAddress>[1]) => form.edit(typeAddress(draft(), typed, form.facts()));
  const save = () => {
    form.save();
    // isSaved tells whether any save of this form has worked so far. After one success it stays
    // true, so a later failure has to be checked through the error.
    return { error: form.state.get().error, isSaved: onSaved.mock.calls.length > 0, order: readOrder(db, 'order')! };
  };
  return { form, draft, type, save };
}

it('takes the zone from the postal code, until somebody chooses one', () => {
  const { form, draft, type } = open();
  const zoneAt = (postalCode: string) => {
    type({ postalCode });
    return draft().deliveryZoneId;
  };
  // The space in '16 121' doesn't matter. 16126 lies in two zones and 1612 in none, so both clear
  // the zone instead of keeping the one before.
  expect(['16 121', '16126', '1612', '16129'].map(zoneAt)).toEqual(['centre', null, null, 'hills']);
  // The total is 1000 cents and the zone wants 1500, so 500 are missing.
  expect(form.facts()).toMatchObject({ zone: { name: 'Colli' }, missingCents: 500 });
  form.edit(chooseZoneManually(draft(), 'centre'));
  expect(zoneAt('16129')).toBe('centre');
  // Going to a stored address ends the manual choice: the zone follows the postal code again, here
  // 16129 and so Colli.
  form.edit(goTo(draft(), 'home', { ...addressTextOf(HOME), postalCode: '16129' }, form.facts()));
  expect(draft()).toMatchObject({ deliveryZoneId: 'hills', addressId: 'home', zoneManuallyChosen: false });
});

it('leaves the zone alone once the guest has paid', () => {
  // A single paid cent is enough to lock the zone.
  const { form, draft, type, save } = open({ deliveryZoneId: 'centre', paidCents: 1 });
  type({ street: 'Via Caffa', postalCode: '16129' });
  form.edit(goTo(draft(), 'home', { ...addressTextOf(HOME), postalCode: '16129' }, form.facts()));
  expect(draft().deliveryZoneId).toBe('centre');
  // They paid at another till while a zone was being chosen here.
  form.edit(chooseZoneManually(draft(), 'hills'));
  // The draft says 'hills' by now, but write() takes the zone of the stored order when the facts
  // say that it is locked.
  expect(save().order.deliveryZoneId).toBe('centre');
});

it('saves who gets the order and where, with the fee', () => {
  const { form, draft, save } = open({}, 'rossi');
  // Opening with a customer whom the order doesn't have picks them at once, which leaves addressId
  // null. A known customer needs one of their addresses, so save() stops before it writes
  // anything.
  expect(save()).toMatchObject({ error: 'Scegli un indirizzo del cliente, o creane uno nuovo.', isSaved: false });
  form.edit({ notes: ' citofono ' });
  form.edit(goTo(draft(), 'home', addressTextOf(HOME), form.facts()));
  expect(save()).toMatchObject({
    error: null,
    isSaved: true,
    order: {
      customerId: 'rossi',
      customerName: 'Anna Rossi',
      customerPhone: '347 1',
      addressId: 'home',
      deliveryStreet: 'Via Roma',
      deliveryNotes: 'citofono',
    },
  });
  // 16121 gave the zone Centro, whose fee of 200 cents becomes an item of the order.
  expect(readItems(db, 'order')).toMatchObject([{ type: 'delivery_fee', unitPriceCents: 200 }]);
  expect(queuedGestures(db, 'order').map(({ kind }) => kind)).toEqual(['setOrderPickup', 'setOrderDelivery']);
});

it('never leaves one customer with the address of another', () => {
  const { form, draft, save } = open({ customerName: 'Ugo', deliveryStreet: 'Via Caffa' });
  form.pickCustomer('rossi');
  form.edit(goTo(draft(), 'home', addressTextOf(HOME), form.facts()));
  // Lets setOrderPickup through and fails on setOrderDelivery, which comes second. Only the shared
  // transaction can then take the first command back.
  db.exec(`CREATE TRIGGER full BEFORE INSERT ON outbox_command WHEN NEW.kind = 'setOrderDelivery'
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  expect(save()).toMatchObject({
    isSaved: false,
    order: { customerId: null, customerName: 'Ugo', deliveryStreet: 'Via Caffa' },
  });
  // The outbox has to be rolled back along with the order, or the cloud would hear of a customer
  // whom the order here doesn't have.
  expect(queuedGestures(db, 'order')).toEqual([]);
});

it('keeps the name and the number of a customer who is taken off', () => {
  const { form, draft, save } = open({ channel: 'takeaway', customerId: 'rossi' });
  // With null, pickCustomer looks up the customer who is still in the draft, and so fills in a
  // name and a number that the order itself never held.
  form.pickCustomer(null);
  expect(draft()).toMatchObject({ customerName: 'Anna Rossi', customerPhone: '347 1' });
  form.edit({ customerPhone: ' ' });
  expect(save().order).toMatchObject({ customerId: null, customerName: 'Anna Rossi', customerPhone: null });
  // A takeaway order has no destination, so write() returns after the pickup command and queues no
  // delivery.
  expect(queuedGestures(db, 'order')).toMatchObject([{ kind: 'setOrderPickup', customerId: null }]);
});

it('keeps the number that was given with an order, and lets one of a customer go with them', () => {
  downloadCustomers(
    db,
    { id: 'rossi', firstName: 'Anna', lastName: 'Rossi' },
    { id: 'neri', firstName: 'Ugo', lastName: 'Neri' },
  );
  // Picks the customers one after another on a single form, saves, and gives back the number that
  // the order ends up with.
  const picked = (facts: Partial<WorkOrder>, ...customers: (string | null)[]) => {
    const { form, save } = open({ channel: 'takeaway', customerPhone: '010 9', ...facts });
    for (const customer of customers) form.pickCustomer(customer);
    return save().order.customerPhone;
  };
  // '010 9' is no contact of Rossi's, so it counts as given with the order. It survives a change
  // of customer, even by way of Rossi and of nobody.
  expect([picked({}, 'neri'), picked({ customerId: 'neri' }), picked({}, 'rossi', null, 'neri')]).toEqual(
    Array(3).fill('010 9'),
  );
  const ofRossi = { customerId: 'rossi', customerPhone: '347 1' };
  // '347 1' is Rossi's own number and mustn't follow the order to Neri, who has none. The number
  // on an order of the unknown customer 'gone' isn't carried over either.
  expect([picked(ofRossi, 'neri'), picked(ofRossi, null, 'neri'), picked({ customerId: 'gone' }, 'neri')]).toEqual(
    Array(3).fill(null),
  );
  downloadContacts(
    db,
    { id: 'mobile', customerId: 'rossi', phone: '347 1' },
    { id: 'desk', customerId: 'rossi', phone: '010 8' },
  );
  // '0108' and '010 8' are taken for the same number; the order gets it as the contact spells it.
  expect(picked({ customerId: 'rossi', customerPhone: '0108' })).toBe('010 8');
});

it('keeps the day of an order for later in the week when its hour is corrected', () => {
  const scheduledAt = new Date(Date.now() + 96 * 3_600_000).toISOString();
  const { form, draft, save } = open({ channel: 'takeaway', scheduledAt });
  // Steps one minute back, or forward when the slot is at minute 0, where a step back would cross
  // the boundary.
  const back = minuteOfSlot(draft().scheduleSlot!) > 0 ? -1 : 1;
  form.edit(stepClock(draft(), back, form.facts().clock));
  // A touched time loses its seconds: 12:00:45 with one step back is saved as 11:59:00, still four
  // days ahead.
  expect(Date.parse(save().order.scheduledAt!)).toBe(Math.floor(Date.parse(scheduledAt) / 60_000 + back) * 60_000);
});

it('corrects a note on an order whose customer and address only another till has heard of', () => {
  const door = { deliveryStreet: 'Via Caffa', deliveryZoneId: 'hills' };
  // Rossi is known here but 'new home' isn't; of 'stranger' the till knows nothing. In both cases
  // a save for the sake of a note has to leave customer, address, street and zone as they were.
  for (const customerId of ['rossi', 'stranger']) {
    const { form, save } = open({ ...door, customerId, addressId: 'new home' });
    form.edit({ notes: 'terzo piano' });
    expect(save()).toMatchObject({
      isSaved: true,
      order: { ...door, customerId, addressId: 'new home', deliveryNotes: 'terzo piano' },
    });
  }
});

// Each row holds what is typed here, what the other till stores after this form opened, and the
// merged order. In the last row the address typed here belongs to a guest without a record, so
// Rossi's id and name must not be joined to it.
it.each<[string, here: Partial<FulfillmentDraft>, there: Partial<WorkOrder>, saved: Partial<WorkOrder>]>([
  ['a name and a note', { notes: 'B' }, { customerName: 'Ugo' }, { customerName: 'Ugo', deliveryNotes: 'B' }],
  [
    'a name and a number',
    { customerPhone: '010' },
    { customerName: 'Ugo' },
    { customerName: 'Ugo', customerPhone: '010' },
  ],
  [
    'a name and an address',
    { street: 'Via Pré' },
    { customerName: 'Ugo' },
    { customerName: 'Ugo', deliveryStreet: 'Via Pré' },
  ],
  [
    'a customer and an address',
    { street: 'Via Pré' },
    { customerId: 'rossi', customerName: 'Anna Rossi', addressId: 'home' },
    { customerId: null, customerName: null, deliveryStreet: 'Via Pré' },
  ],
])('keeps %s that two tills write down at once, unless they are two people’s', (_what, here, there, saved) => {
  const { form, save } = open();
  // Has to come after open(): takeNews() can only tell the other till's changes from its own by
  // comparing with the order as the form first read it.
  addOrder(db, 'order', { tableId: null, channel: 'delivery', ...there });
  form.edit(here);
  expect(save().order).toMatchObject(saved);
});

it('leaves alone what another till has changed meanwhile and nobody has touched here', () => {
  const { form, save } = open({ channel: 'takeaway', customerName: 'Anna' });
  const scheduledAt = new Date(Date.now() + 3_600_000).toISOString();
  addOrder(db, 'order', { tableId: null, channel: 'takeaway', customerName: 'Anna', scheduledAt });
  form.edit({ customerName: 'Anna Rossi' });
  // Only the name differs from what the form began with, so the time is taken from the stored
  // order; the stale draft would have wiped it.
  expect(save().order).toMatchObject({ customerName: 'Anna Rossi', scheduledAt });
});

it('keeps the second that an order is wanted at while nobody touches the time', () => {
  // The extra 1234 milliseconds would be lost if the time were rebuilt from a slot of whole
  // minutes.
  const scheduledAt = new Date(Date.now() + 40 * 3_600_000 + 1234).toISOString();
  const { form, save } = open({ channel: 'takeaway', scheduledAt });
  expect(save().order.scheduledAt).toBe(scheduledAt);
  form.edit({ scheduleSlot: null });
  // Scheduled without a slot is refused before anything is written, so the stored time stays until
  // 'asap' clears it.
  expect(save().error).toBe('Scegli un orario, o passa ad «Appena possibile».');
  form.edit({ scheduleMode: 'asap' });
  expect(save().order.scheduledAt).toBeNull();
});

it('keeps what was typed for one guest when another calls, whole or not, and writes nothing where nobody typed', () => {
  const { form } = open({
    customerId: 'rossi',
    customerName: 'Anna Rossi',
    addressId: 'gone',
    deliveryStreet: 'Via Pré',
  });
  expect(form.keep()).toBe(true);
  // keep() compares the draft with what the form began with and returns true without writing when
  // they are equal, although the address 'gone' isn't known here.
  expect(queuedGestures(db, 'order')).toEqual([]);
  form.edit({ notes: 'terzo piano' });
  for (const _time of ['the window is taken away', 'the page is left']) expect(form.keep()).toBe(true);
  expect(readOrder(db, 'order')).toMatchObject({ deliveryNotes: 'terzo piano', deliveryStreet: 'Via Pré' });
  // One pickup and one delivery command, both from the first keep(). It makes the saved draft the
  // new starting point, so the second finds nothing to write.
  expect(queuedGestures(db, 'order')).toHaveLength(2);

  form.pickCustomer(null);
  askNewCustomer(form, 'Ugo');
  // On the page for a new customer, keep() moves the typed name into the order's own name. No
  // customer is created, hence the null id.
  expect(form.keep()).toBe(true);
  expect(readOrder(db, 'order')).toMatchObject({ customerId: null, customerName: 'Ugo' });
});

it.each<[searched: string, here: Partial<FulfillmentDraft>, saved: Partial<WorkOrder>]>([
  ['Giulia  De Andrè', {}, { customerName: 'Giulia De Andrè', customerPhone: null }],
  ['348 2', { customerName: 'Ugo' }, { customerName: 'Ugo', customerPhone: '348 2' }],
  ['Giulia', { customerName: 'Ugo' }, { customerName: 'Ugo' }],
  ['Giulia', { customerId: 'rossi' }, { customerName: 'Anna Rossi' }],
])('names an order after "%s", searched for and not picked, with %o', (searched, here, saved) => {
  // Both ways out have to agree, since the search text is added to the draft when it is written
  // and never typed into it.
  for (const end of ['save', 'keep'] as const) {
    const { form } = open({ channel: 'takeaway', customerName: null, customerPhone: null, customerId: null });
    form.search(searched);
    form.edit(here);
    form[end]();
    // The search only fills gaps: a name in the draft wins over it, and a picked customer sets it
    // aside altogether. Words are split at any run of spaces and joined with one.
    expect(readOrder(db, 'order')).toMatchObject(saved);
  }
});

it('stays open when the order was closed meanwhile', () => {
  const { save } = open({ channel: 'takeaway' });
  addOrder(db, 'order', { status: 'closed' });
  // The refused command carries a rule, so attempt() shows the text of that rule and not the
  // general message about saving on this till.
  expect(save()).toMatchObject({
    error: "L'ordine è stato chiuso altrove: non accetta più modifiche.",
    isSaved: false,
  });
});

// Three or more digits, spaces or phone signs make a number. '12' is too short for that and
// becomes a first name; otherwise the first word is the first name and the rest the last name.
it.each([
  ['0 12 34', { firstName: '', lastName: '', phone: '0 12 34' }],
  ['Bar  Centrale Sud', { firstName: 'Bar', lastName: 'Centrale Sud', phone: '' }],
  ['12', { firstName: '12', lastName: '', phone: '' }],
])('begins a new customer from a search for "%s"', (searched, newCustomer) => {
  const { form } = open();
  askNewCustomer(form, searched);
  expect(form.state.get()).toMatchObject({ page: 'newCustomer', newCustomer });
});

it('keeps the number of somebody new who has called, unless another was searched for', () => {
  const { form } = open({ customerPhone: '010 9' });
  const phoneAfter = (searched: string) => {
    askNewCustomer(form, searched);
    return form.state.get().newCustomer.phone;
  };
  // The number of the order fills in whenever the search holds none; '348 2' is a number itself
  // and takes its place.
  expect(['Ugo Neri', '', '348 2'].map(phoneAfter)).toEqual(['010 9', '010 9', '348 2']);
});

it('writes down a new customer with the address they are at, and goes there', () => {
  const { form, draft, save } = open();
  askNewCustomer(form, 'Ugo Neri');
  form.set({ newAddress: { ...addressTextOf(HOME), postalCode: ' 16129 ' } });
  createCustomer(form);
  const { customerId } = draft();
  // A second tap must not write down a second customer: the draft keeps the id that the first one
  // gave it.
  createCustomer(form);
  expect(draft()).toMatchObject({ customerId, customerName: 'Ugo Neri', deliveryZoneId: 'hills' });
  expect(form.facts().address?.id).toBe(draft().addressId);
  expect(save().order).toMatchObject({ customerName: 'Ugo Neri', deliveryPostalCode: '16129' });
});

it('begins the address of somebody else anew, and goes on with what is missing of one', () => {
  const { form } = open();
  const typed = () => form.state.get().newAddress.street;
  // Without a city the address isn't whole, so it can't be saved yet.
  const typeStreet = () => form.set({ newAddress: { ...addressTextOf(HOME), city: '' } });
  askNewCustomer(form, 'Ugo Neri');
  typeStreet();
  form.back();
  askNewCustomer(form, 'Ada Bianchi');
  expect(typed()).toBe('');

  typeStreet();
  createCustomer(form);
  // The customer was created without the unfinished address, which stays in newAddress and can be
  // completed here.
  askNewAddress(form);
  expect(typed()).toBe('Via Roma');
  saveNewAddress(form);
  expect(form.state.get().error).toMatch('sono obbligatori');
  form.back();
  expect(form.state.get().error).toBeNull();

  // Picking somebody else empties newAddress, or Rossi would be offered the street typed for Ada
  // Bianchi.
  form.pickCustomer('rossi');
  askNewAddress(form);
  expect(typed()).toBe('');
  form.set({ newAddress: addressTextOf(HOME) });
  saveNewAddress(form);
  askNewAddress(form);
  // Once saved, the address is no longer pending, and the next one starts empty.
  expect(typed()).toBe('');
});

it('corrects a customer and their addresses', () => {
  const { form, draft, save } = open({ customerId: 'rossi', addressId: 'home' });
  askEditCustomer(form, form.facts().customer!);
  const { editedCustomer } = form.state.get();
  form.set({
    editedCustomer: { ...editedCustomer!, fields: { ...editedCustomer!.fields, lastName: 'Russo' }, phone: '348 2' },
  });
  saveCustomer(form);
  expect(readCustomer(db, 'trattoria', 'rossi')?.lastName).toBe('Russo');

  askEditAddress(form, form.facts().address!);
  const write = (typed: Partial<typeof HOME>) => {
    // Read anew on each call, so that the second correction builds on the first and not on the
    // address as it was opened.
    const { editedAddress } = form.state.get();
    form.set({ editedAddress: { ...editedAddress!, text: { ...editedAddress!.text, ...typed } } });
  };
  write({ city: '' });
  saveAddress(form);
  expect(form.state.get()).toMatchObject({ page: 'editAddress', error: 'Indirizzo, CAP e città sono obbligatori.' });
  write({ city: 'Genova', postalCode: '16129' });
  saveAddress(form);
  // The order follows the corrected customer and address without either being picked again; 16129
  // moves it to Colli.
  expect(save().order).toMatchObject({ customerName: 'Anna Russo', customerPhone: '348 2', deliveryZoneId: 'hills' });

  askNewAddress(form);
  form.set({ newAddress: { ...addressTextOf(HOME), street: 'Via Pré' } });
  saveNewAddress(form);
  saveNewAddress(form);
  expect(draft()).toMatchObject({ street: 'Via Pré', deliveryZoneId: 'centre' });
  // The address 'home' and the new one: saving twice in a row adds it only once.
  expect(form.facts().addresses).toHaveLength(2);
});

it('undoes nothing that the office has corrected about a customer since the form came up', () => {
  const { form } = open({ customerId: 'rossi', addressId: 'home' });
  // Taken before the office's changes arrive, so both corrections begin from records that are out
  // of date by the time they are saved.
  const { customer, address } = form.facts();
  askEditCustomer(form, customer!);
  downloadCustomers(db, { id: 'rossi', firstName: 'Anna', lastName: 'Rossi', note: 'allergica alle noci' });
  downloadContacts(db, { id: 'mobile', customerId: 'rossi', phone: '348 2' });
  const { editedCustomer } = form.state.get();
  form.set({ editedCustomer: { ...editedCustomer!, fields: { ...editedCustomer!.fields, firstName: 'Anita' } } });
  saveCustomer(form);
  expect(readCustomer(db, 'trattoria', 'rossi')).toMatchObject({ firstName: 'Anita', note: 'allergica alle noci' });

  askEditAddress(form, address!);
  saveAddress(form);
  // Only the changed first name is sent. The number and the address were opened but not altered,
  // and add no command under 'rossi'.
  expect(queuedGestures(db, 'rossi')).toMatchObject([{ kind: 'updateCustomer', firstName: 'Anita' }]);
  // A command that carried the note would send the empty one from when the correction began, over
  // what the office wrote.
  expect(queuedGestures(db, 'rossi')[0]).not.toHaveProperty('note');
});
