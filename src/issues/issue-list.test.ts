import { expect, it } from 'vitest';
import type { GraphqlExecutor } from '../api/graphql-executor';
import { openTillDb } from '../store/db/open-till';
import { writeSessionChoice } from '../store/settings/session-choice';
import { queued } from '../sync/outbox/queue/outbox-fixture';
import { openTillWithCloud } from '../sync/send/till-fixture';
import { IssueList } from './issue-list';
import { closeElsewhereQuestion, issueDetails } from './issue-list-texts';
import { issueBadgeCount } from './open-issues';
import { reportIssues } from './reporting/report-issues';

it('closes at the cloud what somebody has seen to, but not what still waits on a till', async () => {
  const { db, sender, faults } = openTillWithCloud();
  const executor = sender as GraphqlExecutor;
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' });
  for (const _ of [1, 2]) queued(db, null, { state: 'discarded', rule: 'command_auto_discarded' });
  queued(db, null, { state: 'flagged', rule: 'invalid_quantity' });
  await reportIssues(executor, db);

  const list = new IssueList(db, executor);
  const codes = () =>
    list.state
      .get()
      .issues?.map(({ code }) => code)
      .toSorted();
  faults.next({ kind: 'cut' });
  await list.load();
  expect(codes()).toHaveLength(3);
  expect(list.state.get().error).toMatch(/^Serve la rete/);
  await list.load();
  expect(codes()).toEqual(['command_auto_discarded', 'command_auto_discarded', 'invalid_quantity']);

  faults.next({ kind: 'cut' });
  await list.resolveAll();
  expect(codes()).toHaveLength(3);
  expect(list.state.get().error).toMatch(/^Risoluzione non riuscita/);
  await list.resolve(list.state.get().issues!.find(({ code }) => code === 'command_auto_discarded')!.id);
  expect(codes()).toHaveLength(2);
  queued(db, null, { state: 'discarded', rule: 'command_auto_discarded' });
  await reportIssues(executor, db);
  await list.resolveAll();
  expect(codes()).toHaveLength(3);
  expect(list.state.get().error).toBe('Intanto l’elenco è cambiato: rileggilo, poi riprova.');
  await list.resolveAll();
  expect(codes()).toEqual(['invalid_quantity']);
  expect(issueBadgeCount(db)).toBe(1);
});

it('leaves to another device at the same till what is stuck there, unless somebody gives that device up', async () => {
  const { db, sender } = openTillWithCloud();
  const executor = sender as GraphqlExecutor;
  const till = { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' };
  const handheld = openTillDb(':memory:');
  writeSessionChoice(db, till);
  writeSessionChoice(handheld, { ...till, mode: 'handheld' });
  const at = '2026-03-07T20:00:00.000Z';
  handheld.run(
    `INSERT INTO card_tx (id, kind, pos_id, state, amount_cents, started_at, updated_at)
      VALUES ('charge', 'payment', 'pos', 'unknown', 5200, ?, ?)`,
    [at, at],
  );
  for (const device of [db, handheld]) queued(device, null, { state: 'discarded', rule: 'command_auto_discarded' });
  for (const device of [db, handheld]) await reportIssues(executor, device);

  const list = new IssueList(db, executor);
  await list.load();
  await list.resolveAll();
  const issues = list.state.get().issues!;
  expect(issues).toMatchObject([{ code: 'card_outcome_unknown', standing: 'stuckElsewhere' }]);
  expect(closeElsewhereQuestion(issues[0]!)).toContain('di €52,00 nessuno saprà più niente');
  await list.resolve(issues[0]!.id);
  expect(list.state.get().issues).toEqual([]);
});

it('says when, on which order and about how much', () => {
  const issue = { id: '', kind: 'command_rejected', code: 'payment_not_recorded' };
  const occurredAt = '2026-03-07T09:05+01:00';
  const params = Object.entries({ method: 'cash', amount: '€14,00', orderNumber: '12' });
  expect(issueDetails({ ...issue, occurredAt, params: params.map(([key, value]) => ({ key, value })) })).toBe(
    '07/03 09:05 · ordine 12 · €14,00 — Questo incasso non è ancora su Brimel: decidi dallo stato della sincronizzazione.',
  );
  const refused = { ...issue, code: 'item_already_paid', occurredAt, params: [{ key: 'item', value: 'Polpo' }] };
  expect(issueDetails(refused)).toBe('07/03 09:05 · Polpo — Questa riga è già stata pagata: non si può più cambiare.');
});
