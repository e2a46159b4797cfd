import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PermissionKey } from '../../../domain/permission-keys';
import { log } from '../../../platform/log';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { createSyncEngine } from '../../../sync/engine/sync-engine';
import { TillProvider } from '../../../ui/navigation/till';
import { workAlertLines } from '../queue/work-alert-lines';
import { openPhoneWithCloud, PORTO, type PhoneWithCloud } from '../technician-fixture';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { useFieldWork, useMyStaffMemberId } from './use-field-works';
import { workQueueOf } from './use-work-queue';
import { readWorkAlertSummary, useWorkAlertSummary } from './work-alert-summary';

const NOW = '2026-03-06T08:00:00.000Z';

let phone: PhoneWithCloud;
beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse(NOW), toFake: ['Date'] });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud('irene');
  await phone.pull();
});
afterEach(() => void vi.useRealTimers());

/** What a page reads when it is first drawn. */
function drawn<Answer>(read: () => Answer): Answer {
  let answer: Answer;
  const Page = () => {
    answer = read();
    return null;
  };
  const till = { db: phone.db, engine: createSyncEngine(phone.sender, phone.db), locationId: PORTO };
  renderToStaticMarkup(createElement(TillProvider, { value: till }, createElement(Page)));
  return answer!;
}

it('lets pages read the device’s works', () => {
  expect(drawn(() => [useFieldWork('int-scaduto')?.id, useFieldWork(null), useMyStaffMemberId(PORTO)])).toEqual([
    'int-scaduto',
    null,
    undefined,
  ]);
  expect(drawn(() => useWorkAlertSummary(null))).toBeNull();
});

it('warns of gestures that don’t leave, and those who may see works of what is past its deadline', async () => {
  phone.gestures.setServiceQuantity({ workId: 'int-scaduto', productId: 'filtro', quantity: '1' });
  await phone.sendAllThereIs();
  const summaryFor = (permission: PermissionKey) => {
    writeActivePermissions(phone.db, PORTO, [permission], NOW);
    return readWorkAlertSummary(phone.db, { locationId: PORTO, userId: 'irene' }, new Date());
  };
  expect(summaryFor('workSelf.read')).toMatchObject({ toClose: 1, blocked: true, queueIssues: 1 });
  expect(summaryFor('payment.write')).toMatchObject({ toClose: 0, blocked: false, queueIssues: 1 });
});

it('sends at once what somebody retries, and nothing that was settled meanwhile', async () => {
  phone.gestures.changeStatus({ workId: 'int-scaduto', status: 'done' });
  await phone.sendAllThereIs();
  const engine = { ...createSyncEngine(phone.sender, phone.db), kick: vi.fn() };
  const { issues, retry } = workQueueOf({ db: phone.db, engine }, workQueueIssues(phone.db));
  retry(issues[0]!);
  retry(issues[0]!);
  expect(engine.kick).toHaveBeenCalledOnce();
});

it.each([
  [
    { toClose: 1, blocked: false, deadlineText: null, queueIssues: 2 },
    ['1 intervento da chiudere', '2 gesti da sistemare'],
  ],
  [{ toClose: 2, blocked: false, deadlineText: 'oggi', queueIssues: 0 }, ['2 interventi da chiudere · scade oggi']],
  [
    { toClose: 1, blocked: true, deadlineText: 'oggi', queueIssues: 1 },
    ['Bloccato: prima chiudi 1 intervento', '1 gesto da sistemare'],
  ],
  [{ toClose: 0, blocked: true, deadlineText: null, queueIssues: 0 }, []],
])('puts %o into the app bar', (summary, labels) => {
  expect(workAlertLines(summary).map(({ label }) => label)).toEqual(labels);
});
