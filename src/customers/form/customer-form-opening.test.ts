import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { parseInvoicingQr } from '../../domain/fiscal-identity/invoicing-qr';
import { log } from '../../platform/log';
import { syncCustomers } from '../../store/catalogue/syncs/sync-customers';
import type { CustomerFieldName } from '../../store/customers/customer-fields';
import { readCustomer } from '../../store/customers/customers';
import { writeActivePermissions } from '../../store/permissions/active-permissions';
import { queuedGestures } from '../../sync/gestures/gesture-fixtures';
import { nextSendable } from '../../sync/outbox/queue/next-sendable';
import { sendOne } from '../../sync/send/send-one';
import { openTillWithCloud, type TillWithCloud } from '../../sync/send/till-fixture';
import type { CustomerSeed } from './customer-draft';
import { CustomerFormOpening } from './customer-form-opening';
import { customerFormView } from './customer-form-view';

const locationId = 'porto';
const GIULIA = 'cliente-1';
const STUDIO = 'cliente-13';
const STUDIO_VAT = 'IT03456780992';
const CODE = parseInvoicingQr(JSON.stringify({ anag: { cf: 'PRDGLI84E52D969I' }, SDI: { pec: 'giulia@pec.it' } }))!;
const ARCHIVED = { id: 'cliente-archiviato', vatNumber: 'IT01555550993' };

let till: TillWithCloud;
let executor: GraphqlExecutor;
const onSaved = vi.fn<(id: string) => void>();
const onQueued = vi.fn<() => void>();

beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  onSaved.mockReset();
  onQueued.mockReset();
  till = openTillWithCloud();
  executor = executorAs(till.cloud, 'marta');
  await syncCustomers(executor, till.db, locationId);
  writeActivePermissions(till.db, locationId, ['customer.write'], '');
});

const seen = (id: string) => readCustomer(till.db, locationId, id)!;
const queued = (id: string) => queuedGestures(till.db, id);
type Typed = Partial<Record<CustomerFieldName, string>>;

function open(customerId: string | null = null, seed: CustomerSeed | null = null) {
  const place = { db: till.db, locationId, executor, onSaved, onQueued };
  const opening = new CustomerFormOpening(place, customerId === null ? null : seen(customerId), seed);
  opening.begin();
  const type = (typed: Typed) => {
    for (const [name, text] of Object.entries(typed)) opening.type(name as CustomerFieldName, text);
  };
  return { opening, type, state: opening.state.get, fields: () => opening.state.get().draft.fields };
}

const saved = () => expect.poll(() => onSaved.mock.calls[0]?.[0]);
const office = (id: string, changes: object) =>
  till.cloud.state.customers.put({ ...till.cloud.state.customers.get(id)!, ...changes });

it('saves a new person once, however often the button is pressed, with an address for the invoices', async () => {
  const { opening, type } = open();
  type({ firstName: 'Ugo', lastName: 'Bo', fiscalCode: 'rssmra80a01h501u' });
  opening.typeInvoiceEmail('ugo@bo');
  opening.save();
  expect(customerFormView(opening.state.get().draft, opening).missing).toBe("L'email non sembra valida.");
  opening.typeInvoiceEmail(' ugo@bo.it ');
  opening.save();
  opening.save();
  await saved().toBeTruthy();
  opening.save();
  expect(onSaved).toHaveBeenCalledOnce();
  expect(onQueued).toHaveBeenCalledOnce();
  const [[id]] = onSaved.mock.calls as [[string]];
  const contact = { email: 'ugo@bo.it', receivesInvoices: true, receivesReports: false };
  expect(queued(id)).toMatchObject([
    { kind: 'createCustomer', firstName: 'Ugo', fiscalCode: 'RSSMRA80A01H501U' },
    { kind: 'createContact', customerId: id, ...contact },
  ]);
});

it('goes on with the customer who has the VAT number, without the name that was only searched for', async () => {
  const { opening, type, state, fields } = open(null, { fields: { companyName: 'ghigl' } });
  type({ pecEmail: 'studio@pec.it', vatNumber: '03456780992' });
  await expect.poll(() => state().draft.edited?.id).toBe(STUDIO);
  expect(fields()).toMatchObject({ companyName: 'Studio Legale Ghiglione', pecEmail: 'studio@pec.it' });
  // What is cleared now is meant.
  type({ sdiRecipientCode: '' });
  opening.save();
  expect(state().question).toMatchObject({ customer: { id: STUDIO }, archived: false });
  opening.confirmUpdate();
  expect(onSaved).toHaveBeenCalledWith(STUDIO);
  expect(queued(STUDIO)).toMatchObject([{ pecEmail: 'studio@pec.it', sdiRecipientCode: null }]);
});

it('finds the customer whose VAT number the office has added since, and keeps all that was typed', async () => {
  office('cliente-3', { vatNumber: 'IT01784500991', kind: 'fiscal' });
  const { opening, type, state } = open();
  type({ vatNumber: 'IT01784500991', pecEmail: 'elena@pec.it' });
  await expect.poll(() => state().draft.edited?.id).toBe('cliente-3');
  opening.save();
  opening.confirmUpdate();
  expect(seen('cliente-3')).toMatchObject({ firstName: 'Elena', vatNumber: 'IT01784500991', pecEmail: 'elena@pec.it' });
});

it.each([
  { title: 'drops an answer that comes after the end', meanwhile: 'end' },
  { title: 'drops an answer about another number', meanwhile: 'type' },
])('$title', async ({ meanwhile }) => {
  const { opening, type, state } = open();
  type({ vatNumber: STUDIO_VAT });
  if (meanwhile === 'end') opening.end();
  else type({ vatNumber: 'IT0' });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(state().draft.edited).toBeNull();
});

it('takes a customer back from the archive together with their new data', async () => {
  const { opening, type, state } = open();
  type({ vatNumber: ARCHIVED.vatNumber, companyName: 'Ferramenta Nuova', pecEmail: 'f@pec.it' });
  opening.save();
  await expect.poll(() => state().question?.archived).toBe(true);
  opening.confirmUpdate();
  expect(queued(ARCHIVED.id)).toMatchObject([
    { kind: 'setCustomerArchived', archived: false },
    { kind: 'updateCustomer', companyName: 'Ferramenta Nuova', pecEmail: 'f@pec.it' },
  ]);
});

it('keeps what was typed about somebody whom the office archives meanwhile, and takes them back if asked to', async () => {
  const { opening, type, state } = open(GIULIA);
  type({ note: 'finestra' });
  office(GIULIA, { archivedAt: new Date().toISOString() });
  await syncCustomers(executor, till.db, locationId);
  opening.save();
  expect(state().question).toMatchObject({ customer: { id: GIULIA }, archived: true });
  opening.confirmUpdate();
  expect(onSaved).toHaveBeenCalledWith(GIULIA);
  expect(queued(GIULIA)).toMatchObject([
    { kind: 'setCustomerArchived', archived: false },
    { kind: 'updateCustomer', note: 'finestra' },
  ]);
});

it('says why the cloud refused somebody, until they are corrected', async () => {
  office('cliente-4', { vatNumber: 'IT01784500991' });
  const { opening, type } = open(GIULIA);
  type({ vatNumber: 'IT01784500991' });
  opening.save();
  await sendOne(till.sender, till.db, nextSendable(till.db)[0]!);
  const again = open(GIULIA);
  expect(again.opening.readRefusal()).toMatch(/^Esiste già un’altra scheda con gli stessi dati fiscali/);
  again.type({ vatNumber: '' });
  again.opening.save();
  expect(open(GIULIA).opening.readRefusal()).toBeNull();
});

it('chooses a customer who exists with the same data, and writes nothing', async () => {
  const { opening, type } = open();
  type({ firstName: 'Giulia', lastName: 'Parodi', fiscalCode: 'PRDGLI84E52D969I' });
  opening.save();
  await saved().toBe(GIULIA);
  expect(queued(GIULIA)).toEqual([]);
});

it('keeps the VAT number that was searched for when the fiscal code is found to be somebody’s', async () => {
  const { opening, type, state } = open(null, { fields: { vatNumber: 'IT01784500991' } });
  type({ firstName: 'Giulia', lastName: 'Parodi', fiscalCode: 'PRDGLI84E52D969I' });
  opening.save();
  await expect.poll(() => state().question?.customer.id).toBe(GIULIA);
  opening.confirmUpdate();
  expect(seen(GIULIA).vatNumber).toBe('IT01784500991');
});

it('lets nobody write a customer whom the cloud would refuse from them', () => {
  writeActivePermissions(till.db, locationId, [], '');
  const scanned = open(GIULIA, { qr: CODE });
  scanned.opening.save();
  expect(scanned.state().question).toBeNull();
  // Whoever is known with just these data can be chosen all the same.
  open(GIULIA).opening.save();
  expect(onSaved).toHaveBeenCalledWith(GIULIA);
  expect(queued(GIULIA)).toEqual([]);
});

it("adds a note without taking the office's correction back", async () => {
  const { opening, type } = open(GIULIA);
  type({ note: 'finestra' });
  office(GIULIA, { legalStreet: 'Via Nuova' });
  await syncCustomers(executor, till.db, locationId);
  expect(opening.isFor(seen(GIULIA), null)).toBe(true);
  opening.save();
  expect(seen(GIULIA)).toMatchObject({ note: 'finestra', legalStreet: 'Via Nuova' });
  expect(queued(GIULIA)).toEqual([
    { kind: 'updateCustomer', id: GIULIA, locationId, note: 'finestra', editedAt: expect.any(String) },
  ]);
});

it("updates a customer who exists without taking the office's correction back", async () => {
  const { opening, type, state } = open();
  type({ firstName: 'Giulia', lastName: 'Parodi', fiscalCode: 'PRDGLI84E52D969I', pecEmail: 'giulia@pec.it' });
  opening.save();
  await expect.poll(() => state().question?.customer.id).toBe(GIULIA);
  office(GIULIA, { legalStreet: 'Via Nuova' });
  await syncCustomers(executor, till.db, locationId);
  opening.confirmUpdate();
  expect(seen(GIULIA)).toMatchObject({ pecEmail: 'giulia@pec.it', legalStreet: 'Via Nuova' });
});

it('fills a new customer from the register of companies', async () => {
  const { opening, type, state, fields } = open();
  type({ vatNumber: '0178 4500 991' });
  await opening.lookUpCompany();
  expect(fields()).toMatchObject({ companyName: 'Edilizia Levante Srl', vatNumber: 'IT01784500991' });
  type({ vatNumber: '111' });
  await opening.lookUpCompany();
  expect(state()).toMatchObject({ notice: { tone: 'danger' }, isLookingUp: false });
});

it('drops what the register says of a number that was corrected meanwhile', async () => {
  const { opening, type, state, fields } = open();
  type({ vatNumber: 'IT01784500991' });
  const lookup = opening.lookUpCompany();
  type({ vatNumber: 'IT0' });
  await lookup;
  expect([fields().vatNumber, fields().companyName, state().isLookingUp]).toEqual(['IT0', null, false]);
});

it('links a card without losing what a code has just said of the customer', async () => {
  const [card] = [...till.cloud.state.guestAccounts];
  const { opening, fields } = open('cliente-4', { qr: CODE });
  await opening.readCard(card!.id);
  expect(fields().pecEmail).toBe('giulia@pec.it');
});

it('links a card to a customer whom the cloud knows', async () => {
  const [card] = [...till.cloud.state.guestAccounts];
  const ugo = open();
  await ugo.opening.readCard(card!.id);
  expect(ugo.state().notice?.text).toContain('Salva il cliente');

  office('cliente-4', { note: 'seen by the office' });
  const { opening, state, fields } = open('cliente-4');
  await opening.readCard(card!.id);
  expect(state().notice?.text).toBe('Andrea Bruzzone: la scheda ora è collegata all’account.');
  expect(fields().note).toBe('seen by the office');
});

it('keeps what was typed when the till cannot write', async () => {
  const { opening, type, state, fields } = open(GIULIA);
  type({ note: 'finestra' });
  till.db.exec('ALTER TABLE outbox_command RENAME TO gone');
  opening.save();
  expect(state().errorText).toBe('Non è stato possibile salvare il cliente su questa cassa: riprova.');
  expect([fields().note, seen(GIULIA).note]).toEqual(['finestra', null]);
  expect(onSaved).not.toHaveBeenCalled();
});
