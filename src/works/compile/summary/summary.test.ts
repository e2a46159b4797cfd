import { expect, it } from 'vitest';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { PermissionKey } from '../../../domain/permission-keys';
import { workCapabilities } from '../../../domain/works/capabilities';
import type { FieldWork } from '../../../domain/works/field-work';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { withoutHoursText } from '../../detail/office/sections/history/history-texts';
import { localReportText } from './local-report-text';
import { notDoneReason } from './not-done-reason';
import { recapOf } from './recap';

const phone = openPhoneWithCloud();
await phone.pull();
const { gestures } = phone;

it('tells of each answer in the words of the office, and names the assets', () => {
  const workId = 'int-spine';
  expect(localReportText(phone.onPhone(workId))).toBeNull();
  for (const assetId of ['spi-003', 'spi-004']) {
    const answers = [
      { fieldId: 'sanificazione-1', value: 'yes' },
      { fieldId: 'sanificazione-3', value: [{ $media: 'foto' }] },
    ];
    const about = { workId, assetId, workProductId: 'int-spine-sanificazione' };
    gestures.recordScan({ ...about, kind: 'WORK', method: 'QR', fix: null });
    gestures.answerAssetChecklist({ ...about, answers });
  }
  gestures.addNote({ workId, body: 'Guarnizione da cambiare', inReport: true });
  gestures.addNote({ workId, body: 'Il cliente è nervoso', inReport: false });
  expect(localReportText(phone.onPhone(workId))).toBe('Linea sanificata. (2 beni)\nGuarnizione da cambiare');
  expect(
    Object.fromEntries(recapOf(phone.onPhone(workId), 'Europe/Rome').map(({ label, value }) => [label, value])),
  ).toEqual({
    Beni: '2 di 3',
    Servizi: 'Sanificazione della spina, Trasporto',
    Rapporto: 'scritto dalle risposte',
    Orari: 'Mancano',
    Note: '2 note',
    Firma: 'Saltato',
  });
});

it('shows whoever ends a work their own hours, also behind those of a colleague', () => {
  const work = phone.onPhone('int-in-due');
  const [colleague] = work.segments;
  const [startAt, endAt] = ['2026-03-07T08:00:00.000Z', '2026-03-07T10:30:00.000Z'];
  const own = { ...colleague!, id: 'own', staffMemberId: 'dip-bruno', startAt, endAt };
  const recap = recapOf({ ...work, segments: [colleague!, own] }, 'Europe/Rome', 'dip-bruno');
  expect(recap).toContainEqual({ label: 'Orari', value: '7 mar 09:00 – 11:30' });
});

it('names whose hours it shows, and the colleagues who have told none yet', () => {
  const work = phone.onPhone('int-in-due');
  const rows = (staffMemberId: string | undefined, segments = work.segments) =>
    Object.fromEntries(
      recapOf({ ...work, segments }, 'Europe/Rome', staffMemberId).map(({ label, value }) => [label, value]),
    );
  expect(rows('dip-bruno')).toMatchObject({ Orari: expect.stringMatching(/^Anna \S+ /) });
  expect(rows('dip-bruno')).not.toHaveProperty('Ancora senza ore');
  expect(rows('dip-anna')).toMatchObject({ Orari: expect.stringMatching(/^\d/), 'Ancora senza ore': 'Bruno Olcese' });
  expect(rows(undefined, [])).not.toHaveProperty('Ancora senza ore');
  const inOffice = (status: FieldWork['status'], segments = work.segments) =>
    withoutHoursText({ ...work, status, segments });
  expect([inOffice('done'), inOffice('scheduled'), inOffice('done', [])]).toEqual([
    'Ancora senza ore: Bruno Olcese',
    null,
    null,
  ]);
});

it('says which hours no service bills, and where one is chosen', () => {
  const work = phone.onPhone('int-in-due');
  const labour = work.lines.find(({ hourly }) => hourly)!;
  const [startAt, endAt] = ['2026-03-07T08:00:00.000Z', '2026-03-07T10:30:00.000Z'];
  const hours = { ...work.segments[0]!, staffMemberId: 'dip-bruno', startAt, endAt };
  const unbilled = (lines: FieldWork['lines'], workProductId: string | null = null) =>
    recapOf({ ...work, lines, segments: [{ ...hours, workProductId }] }, 'Europe/Rome', 'dip-bruno').find(
      ({ label }) => label === 'Ore su nessun servizio',
    )?.value;
  const two = [labour, { ...labour, id: 'night' }];
  expect(unbilled(two)).toBe('7 mar 09:00 – 11:30: scegli quale in «Quanto ci hai messo?»');
  expect([unbilled([labour]), unbilled([]), unbilled(two, 'night')]).toEqual([undefined, undefined, undefined]);
});

it('lets a work be done only when nothing is missing', () => {
  const work = phone.onPhone('int-in-due');
  const caps = workCapabilities(['workSelf.status', 'workSelf.hours', 'workSelf.report']);
  const reason = (changes: object, lite = false) =>
    notDoneReason({ ...work, ...changes }, caps, [{ id: work.customerId!, lite } as WorkCustomerItem]);
  expect(reason({})).toBe('Mancano note');
  const told = { performedWork: 'Cambiato il banco' };
  expect(reason(told)).toBeNull();
  expect(reason({ ...told, status: 'to_schedule' })).toBe('Prima pianifica l’intervento.');
  // Whoever may not complete the customer isn't kept from closing the work.
  expect(reason(told, true)).toBeNull();
  const promoting = { ...caps, customerPromote: true };
  const lite = [{ id: work.customerId!, lite: true } as WorkCustomerItem];
  expect(notDoneReason({ ...work, ...told }, promoting, lite)).toBe('Mancano i dati fiscali del cliente');
  expect(reason({ ...told, status: 'done' })).toBeNull();
});

it('keeps nobody from closing a work for hours and notes that they may not record', () => {
  const work = { ...phone.onPhone('int-in-due'), segments: [] };
  const reason = (...keys: PermissionKey[]) => notDoneReason(work, workCapabilities(keys), []);
  expect(reason('workSelf.status', 'workSelf.hours')).toBe('Mancano orari');
  expect(reason('workSelf.status')).toBeNull();
});

it('says where a signature is given that no page of the phone asks for', () => {
  const workId = 'int-consegna';
  const caps = workCapabilities(['workSelf.status', 'workSelf.report']);
  const reason = () => notDoneReason(phone.onPhone(workId), caps, []);
  expect(reason()).toBe('Mancano risposte');
  const answers = [{ fieldId: 'consegna-1', value: 'yes' }];
  const about = { workId, assetId: 'fri-003', workProductId: 'int-consegna-consegna' };
  gestures.answerAssetChecklist({ ...about, answers });
  expect(reason()).toBe('Mancano risposte');
  gestures.recordScan({ ...about, kind: 'WORK', method: 'QR', fix: null });
  expect(reason()).toBe('Manca la firma chiesta dalla checklist: si compila dal web.');
});
