import { expect, it } from 'vitest';
import { createCloud } from '../../../../dev/cloud/cloud';
import { osteria } from '../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { workMutations } from '../../data/online/work-mutations';
import {
  customerStepProblem,
  customerSteps,
  firstCustomerProblem,
  initialCustomerDraft,
  type CustomerDraft,
  type CustomerStep,
  type CustomerType,
} from './customer-steps';
import { customerPromoteInput } from './promote-input';

const ADDRESS = { street: 'Via Pré', houseNumber: ' ', postalCode: '16126', city: 'Genova' };
const COMPANY = { vatNumber: '0123456 789-7', sdiCode: ' abcdefg ' };
const PERSON = { fiscalCode: 'rssmra80a01h501u' };
const OFFICE = { fiscalCode: '01234567897', sdiCode: ' ufab12 ' };

it.each<[id: string, type: CustomerType, typed: Partial<CustomerDraft>, asksName: boolean, names: (string | null)[]]>([
  ['bar-sport', 'company', COMPANY, false, ['Bar Sport', null, null]],
  ['bar-sport', 'person', { ...PERSON, firstName: 'Gino', lastName: 'Rossi' }, true, [null, 'Gino', 'Rossi']],
  ['bar-sport', 'pa', OFFICE, false, ['Bar Sport', null, null]],
  ['teresa-costa', 'company', COMPANY, false, [null, 'Teresa', 'Costa']],
  // Typed for another type before this one was chosen.
  ['teresa-costa', 'person', { ...PERSON, companyName: 'Comune' }, false, [null, 'Teresa', 'Costa']],
  ['teresa-costa', 'pa', { ...OFFICE, companyName: 'Comune' }, true, ['Comune', null, null]],
  ['mario', 'company', { ...COMPANY, companyName: 'Da Mario', firstName: '' }, true, ['Da Mario', null, null]],
  ['mario', 'person', { ...PERSON, lastName: 'Parodi' }, true, [null, 'Mario', 'Parodi']],
])('completes %s as %s', async (id, type, typed, asksName, names) => {
  const cloud = createCloud(osteria());
  const { companyName, firstName, lastName } = cloud.state.customers.get(id)!;
  const seed = { companyName, firstName, lastName, addresses: [] };
  const draft = { ...initialCustomerDraft(seed), ...ADDRESS, ...typed, type };
  const steps = customerSteps(type, seed);
  expect(steps.includes('name')).toBe(asksName);
  expect(firstCustomerProblem(steps, draft)).toBeNull();

  const office = workMutations(executorAs(cloud, 'marta'), 'porto', true);
  await office.promoteCustomer(customerPromoteInput(id, draft, seed)!);
  const stored = cloud.state.customers.get(id)!;
  expect([stored.companyName, stored.firstName, stored.lastName]).toEqual(names);
  expect(stored).toMatchObject({
    kind: 'fiscal',
    vatNumber: type === 'company' ? 'IT01234567897' : null,
    sdiRecipientCode: { company: 'ABCDEFG', person: null, pa: 'UFAB12' }[type],
    publicAdministration: type === 'pa',
    legalHouseNumber: null,
  });
});

const BLANK = initialCustomerDraft({ companyName: null, firstName: 'Mario', lastName: null, addresses: [] });

it.each<[CustomerStep, Partial<CustomerDraft>, problem: string | null]>([
  ['type', {}, 'Scegli il tipo di cliente.'],
  ['name', { type: 'company', companyName: 'Bar' }, 'Scrivi la denominazione oppure nome e cognome, non tutti e due.'],
  ['name', { type: 'company', firstName: ' ' }, 'Scrivi la denominazione, oppure nome e cognome.'],
  ['name', { type: 'company' }, 'Scrivi nome e cognome.'],
  ['name', { type: 'pa' }, 'Scrivi la denominazione.'],
  ['vat', { vatNumber: '01234567890' }, 'La partita IVA non è valida.'],
  ['fiscalCode', { fiscalCode: 'RSSMRA80A01H501X' }, 'Il codice fiscale non è valido.'],
  ['recipient', {}, null],
  ['recipient', { sdiCode: 'ABC123' }, 'Il codice destinatario ha 7 caratteri.'],
  ['recipient', { pecEmail: 'bar.test' }, 'La PEC non sembra valida.'],
  ['office', { sdiCode: 'ABCDEFG' }, 'Il codice ufficio ha sempre 6 caratteri.'],
  ['office', { sdiCode: 'ABC-12' }, 'Il codice ufficio ha sempre 6 caratteri.'],
  ['address', { ...ADDRESS, postalCode: '' }, 'Compila via, CAP e città.'],
])('says of the step "%s" with %o: %s', (step, typed, problem) => {
  expect(customerStepProblem(step, { ...BLANK, ...typed })).toBe(problem);
});
