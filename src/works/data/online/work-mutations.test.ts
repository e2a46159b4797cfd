import { expect, it, vi } from 'vitest';
import { createCloud } from '../../../../dev/cloud/cloud';
import { osteria } from '../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { saveOnWeb } from '../../../../dev/cloud/works/on-site/fill-on-web';
import {
  PosFieldAnswerWorkAssetChecklistDocument,
  PosFieldRecordAssetScanDocument,
} from '../../../api/operations/works/field-works';
import { PosWorkDocument } from '../../../api/operations/works/works';
import { EMPTY_WORK_FILTER } from '../../../domain/works/lists/work-list-filter';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { officeDisplayName } from './office-customers';
import { buildWorkFilter } from './work-filter';
import { workMutations } from './work-mutations';

/** The office, with a line on which answers to an operation get lost the first time. */
function openOffice(lostOnce: string) {
  const cloud = createCloud(osteria());
  const lose = vi
    .fn((answer: unknown) => answer)
    .mockImplementationOnce(() => {
      throw new TypeError('Network request failed');
    });
  return { cloud, office: workMutations(executorAs(cloud, 'nadia', { [lostOnce]: lose }), 'porto', true) };
}

it('plans one work, though the first answer was lost, and another one when asked again', async () => {
  const { cloud, office } = openOffice('PosCreateWork');
  const before = cloud.state.works.size;
  const input = { instructions: 'Cambiare il filtro' };
  await expect(office.createWork(input)).rejects.toThrow('Network');
  const { id } = await office.createWork(input);
  expect(cloud.state.works.size).toBe(before + 1);
  expect((await office.createWork(input)).id).not.toBe(id);
});

it('writes down one customer, though their addresses could not be read at first', async () => {
  const { cloud, office } = openOffice('PosOfficeCustomerAddresses');
  const before = cloud.state.customers.size;
  const address = { street: 'Via Pré', postalCode: '16126', city: 'Genova', houseNumber: null, label: null };
  const input = { companyName: 'Bar Pré', address: { ...address, province: 'GE', country: 'IT' } };
  await expect(office.createLiteCustomer(input)).rejects.toThrow('Network');
  expect(await office.createLiteCustomer(input)).toMatchObject({
    lite: true,
    displayName: 'Bar Pré',
    addresses: [{ street: 'Via Pré' }],
  });
  expect(cloud.state.customers.size).toBe(before + 1);
});

it('sends away only whom somebody unticked, and keeps whom a colleague has sent along meanwhile', async () => {
  const { cloud, office } = openOffice('');
  const work = cloud.state.works.get('int-in-due')!;
  const before = ['dip-anna', 'dip-bruno'];
  cloud.state.works.put({ ...work, assignedStaffIds: ['dip-anna', 'dip-bruno', 'dip-piero'] });
  await office.changeStaff(work.id, { before, chosen: ['dip-irene', 'dip-anna'] });
  expect(cloud.state.works.get(work.id)!.assignedStaffIds).toEqual(['dip-anna', 'dip-piero', 'dip-irene']);
});

it('tells who changes a line what others have made of it since', async () => {
  const { cloud, office } = openOffice('');
  const { workLines } = cloud.state;
  const id = 'int-in-due';
  const lines = await office.linesNow(id);
  const seen = lines.find(({ quantity }) => quantity !== null)!;
  const now = () => office.partNow(id, seen, lines);
  expect(await now()).toEqual(seen);
  const line = workLines.get(seen.id)!;
  workLines.put({ ...line, quantity: '7' });
  expect(await now()).toMatchObject({ id: seen.id, quantity: '7' });
  workLines.delete(line.id);
  // The same product elsewhere on the work was there before.
  expect(await now()).toBeNull();
  workLines.put({ ...line, id: 'theirs', quantity: '8' });
  expect(await now()).toMatchObject({ id: 'theirs', quantity: '8' });
});

it('tells who changes a work what others have changed of it since, unless they wanted the same', async () => {
  const { cloud, office } = openOffice('');
  const id = 'int-in-due';
  const shown = (await executorAs(cloud, 'nadia').execute(PosWorkDocument, { locationId: 'porto', id })).work!;
  cloud.state.works.put({ ...cloud.state.works.get(id)!, title: 'Banco nuovo', status: 'done' });
  const wanted = [{ instructions: 'Suonare' }, { title: 'Banco nuovo' }, { title: 'Banco' }, { status: undefined }];
  const theirs = await Promise.all(wanted.map((changes) => office.changedByOthers(shown, changes)));
  expect(theirs.map((work) => work?.status)).toEqual([undefined, undefined, 'done', 'done']);
});

it('resumes a work that was put on hold since an answer was lost', async () => {
  const { cloud, office } = openOffice('PosChangeWorkStatus');
  const move = (status: 'in_progress' | 'on_hold') => office.changeWorkStatus({ id: 'int-ieri', status });
  await expect(move('in_progress')).rejects.toThrow('Network');
  await move('on_hold');
  await move('in_progress');
  expect(cloud.state.works.get('int-ieri')!.status).toBe('in_progress');
});

it('asks again with a new id after a refusal', async () => {
  const { cloud, office } = openOffice('');
  const close = () => office.changeWorkStatus({ id: 'int-prossimo', status: 'done' });
  await expect(close()).rejects.toMatchObject({ extensions: { rule: 'work_not_completable' } });
  await office.updateWork({ id: 'int-prossimo', performedWork: 'Fatto il giro.' });
  expect(await close()).toEqual({ id: 'int-prossimo', status: 'done' });
  expect(cloud.state.works.get('int-prossimo')!.status).toBe('done');
});

it('tells the office of a signature that is given on the web, not to scan what was read', async () => {
  const { cloud, office } = openOffice('');
  const id = 'int-consegna';
  const close = () => office.changeWorkStatus({ id, status: 'done' }).then(() => 'closed', workErrorText);
  expect(await close()).toMatch('1 bene da scansionare:');

  const technician = executorAs(cloud, 'bruno');
  const about = { assetId: 'fri-003', workId: id, workProductId: 'int-consegna-consegna' };
  const scan = { ...about, id: 's', kind: 'WORK', method: 'QR', deviceAt: new Date().toISOString() };
  await technician.execute(PosFieldRecordAssetScanDocument, { locationId: 'porto', input: scan });
  const answers = [{ fieldId: 'consegna-1', value: 'yes' }];
  await technician.execute(PosFieldAnswerWorkAssetChecklistDocument, {
    locationId: 'porto',
    input: { ...about, answers },
  });
  expect(await close()).toMatch('Manca 1 firma per un bene già letto (si compila dal web):');

  saveOnWeb(cloud, `/b/levante/l/porto/work/${id}`);
  await office.updateWork({ id, performedWork: 'Consegnato.' });
  expect(await close()).toBe('closed');
});

const contract = { contractId: 'c', notInvoiced: true, withoutContract: true };

it.each([
  ['nothing', {}, 'Europe/Rome', true, 'all', {}],
  ['the contract, for who may not read it', contract, 'Europe/Rome', false, 'tasks', { kind: 'TASK' }],
  ['the contract', contract, null, true, 'all', { contractId: 'c', invoiced: false, hasContract: false }],
  [
    'whole days of the location, if there are such days',
    { from: '2026-03-29', to: '2026-02-30', search: ' tubo ' },
    'Europe/Rome',
    true,
    'all',
    { from: '2026-03-28T23:00:00.000Z', search: 'tubo' },
  ],
] as const)('a list filtered by %s', (_, filter, timeZone, canReadContract, kind, input) => {
  expect(buildWorkFilter({ ...EMPTY_WORK_FILTER, ...filter }, timeZone, canReadContract, kind)).toStrictEqual(input);
});

it('lists a customer without any name as a dash', () => {
  expect(officeDisplayName({ companyName: ' ', firstName: null, lastName: null, phone: null })).toBe('—');
});
