import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { planCloudCard } from '../../../dev/cloud/cards/cloud-terminals';
import type { CloudCardPlan } from '../../../dev/cloud/cards/records';
import { createCloud, type Cloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { PosCardCloudRequestDocument, PosRequestCardCloudPaymentDocument } from '../../api/operations/payments/cards';
import { atEachStatement } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { cardTxById, recentTxs, unknownTxs } from '../ledger/card-tx';
import { beginCardTx, recoverOnBoot } from '../ledger/card-tx-moves';
import { answerUnknownCard } from '../diagnostics/settle-unknown-card';
import { STILL_AT_WORK_TEXT } from '../diagnostics/unknown-card-texts';
import type { CardCloudDeps } from './card-cloud-service';
import { chargesElsewhere, hearOfCharge, settleChargeElsewhere } from './charges-elsewhere';
import { publishCloudOutcome, waitCloudOutcome } from './outcome-news';
import { payWithCloudCard } from './pay-with-cloud-card';
import { resolveCloudCardTx, startCloudCardRecovery } from './recovery';

const [LOCATION, TILL, DEVICE] = ['porto', 'porto-cassa-2', 'nexi'];

let db: LocalDb;
let cloud: Cloud;
let service: CardCloudDeps;
const offline = async () => {
  throw new GraphqlRequestError('offline');
};

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  db = openTillDb(':memory:');
  cloud = createCloud(osteria());
  const till = cloud.state.terminals.get(TILL)!;
  cloud.state.terminals.put({ ...till, cardCloudDevice: { id: DEVICE, name: 'POS cloud', enabled: true } });
  const { execute } = executorAs(cloud, 'marta');
  service = {
    request: vi.fn(
      async (input) => (await execute(PosRequestCardCloudPaymentDocument, { input })).requestCardCloudPayment,
    ),
    status: vi.fn(
      async (clientRequestId, locationId) =>
        (await execute(PosCardCloudRequestDocument, { clientRequestId, locationId })).cardCloudRequest,
    ),
    outcomes: { wait: waitCloudOutcome },
    now: Date.now,
  };
});
afterEach(() => void vi.useRealTimers());

const CHARGE = { orderId: 'order', amountCents: 1250, locationId: LOCATION, terminalId: TILL };
const REQUEST = { ...CHARGE, cloudDeviceId: DEVICE };

async function payWithin(ms: number, request: Partial<typeof REQUEST & { signal: AbortSignal }> = {}) {
  const paying = payWithCloudCard(db, { ...REQUEST, ...request }, service);
  await vi.advanceTimersByTimeAsync(ms);
  return paying;
}

it.each<[CloudCardPlan, number, object, object]>([
  [
    { ends: 'approved' },
    0,
    { kind: 'approved', stan: null, maskedPan: '****4321' },
    { resultCode: 'APPROVED', resolvedBy: 'server' },
  ],
  [{ ends: 'approved', afterMs: 15_000 }, 20_000, { kind: 'approved' }, { resultCode: 'APPROVED' }],
  [{ ends: 'declined' }, 0, { kind: 'declined', declineReason: 'Carta rifiutata' }, { resultCode: 'DECLINED' }],
  [{ ends: 'canceled' }, 0, { kind: 'declined', declineReason: 'Annullato sul terminale' }, { resultCode: 'CANCELED' }],
  [{ ends: 'not_reached' }, 0, { kind: 'unreachable', cause: 'cloud_not_reached' }, { state: 'declined' }],
  [{ ends: 'approved', says: 'unknown' }, 0, { kind: 'unknown', reason: 'cloud_no_outcome' }, { state: 'unknown' }],
  [{ ends: 'approved', afterMs: 400_000 }, 220_000, { kind: 'unknown' }, { unknownReason: 'cloud_no_outcome' }],
])('a charge with %o', async (plan, afterMs, outcome, row) => {
  planCloudCard(cloud, DEVICE, plan);
  expect(await payWithin(afterMs)).toMatchObject(outcome);
  expect(recentTxs(db, 1)).toMatchObject([{ ...row, posId: DEVICE }]);
});

it('waits for the guest although somebody sets the device’s clock ahead meanwhile', async () => {
  planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 15_000 });
  const paying = payWithCloudCard(db, REQUEST, service);
  await vi.advanceTimersByTimeAsync(5000);
  const { now } = Date;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 3_600_000);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await paying).toMatchObject({ kind: 'approved' });
  vi.mocked(Date.now).mockRestore();
});

it('hears at once what the cloud has news of', async () => {
  planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 2000 });
  const paying = payWithCloudCard(db, REQUEST, service);
  await vi.advanceTimersByTimeAsync(2000);
  const { id } = recentTxs(db, 1)[0]!;
  for (const noise of ['no JSON', {}, { clientRequestId: '' }, { clientRequestId: 'other' }])
    publishCloudOutcome(noise);
  await vi.advanceTimersByTimeAsync(0);
  expect(service.status).not.toHaveBeenCalled();
  publishCloudOutcome(JSON.stringify({ clientRequestId: id }));
  expect(await paying).toMatchObject({ kind: 'approved' });
});

it('asks about an approved charge of the device that was this till before, once and also after a cut', async () => {
  const terminal = { locationId: LOCATION, terminalId: TILL, orderId: null, paymentId: null, amountCents: 1250 };
  for (const [id, ends] of [
    ['hers', 'approved'],
    ['refused', 'declined'],
  ] as const) {
    planCloudCard(cloud, DEVICE, { ends });
    await service.request({ ...terminal, clientRequestId: id });
  }
  vi.mocked(service.status).mockImplementationOnce(offline);
  const hear = (id: string) => hearOfCharge(db, LOCATION, JSON.stringify({ clientRequestId: id }), service);
  void Promise.all(['hers', 'refused'].map(hear));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(chargesElsewhere(db)).toMatchObject([{ id: 'hers', maskedPan: '****4321' }]);
  settleChargeElsewhere(db, chargesElsewhere(db)[0]!);
  await hear('hers');
  expect(chargesElsewhere(db)).toEqual([]);

  planCloudCard(cloud, DEVICE, { ends: 'approved' });
  await payWithin(0);
  await hear(recentTxs(db, 1)[0]!.id);
  expect(chargesElsewhere(db)).toEqual([]);
});

it('waits no longer because the clock was set back', async () => {
  planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 4_000_000 });
  const paying = payWithCloudCard(db, REQUEST, service);
  await vi.advanceTimersByTimeAsync(15_000);
  vi.setSystemTime(Date.now() - 3_600_000);
  await vi.advanceTimersByTimeAsync(230_000);
  expect(recentTxs(db, 1)).toMatchObject([{ state: 'unknown' }]);
  await paying;
});

it('knows what it has charged, whichever statement fails', async () => {
  await atEachStatement(4, async (disk) => {
    db = openTillDb(':memory:', undefined, disk.open);
    planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 5000 });
    return async () => {
      const paying = payWithCloudCard(db, REQUEST, service).catch(() => 'nothing begun');
      await vi.advanceTimersByTimeAsync(20_000);
      const outcome = await paying;
      disk.clear();
      const charges = recentTxs(db, 2).map(({ state }) => state);
      expect([outcome, charges]).toEqual(
        charges.length === 0 ? ['nothing begun', []] : [expect.objectContaining({ kind: 'approved' }), ['approved']],
      );
    };
  });
});

describe('a request that fails', () => {
  it('was charged nothing when the cloud has refused it', async () => {
    expect(await payWithin(0, { terminalId: 'porto-cassa-1' })).toEqual({ kind: 'unreachable', tx: expect.anything() });
    expect(recentTxs(db, 1)).toMatchObject([{ state: 'aborted', declineReason: 'cloud_request_refused' }]);
  });

  it('may be on its way when nobody has answered', async () => {
    service.request = offline;
    expect(await payWithin(0)).toMatchObject({ kind: 'unknown' });
  });

  it('goes on when only its answer was lost', async () => {
    planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 5000 });
    const { request } = service;
    service.request = (input) => request(input).then(offline);
    expect(await payWithin(10_000)).toMatchObject({ kind: 'approved' });
    expect(cloud.state.cardCloudRequests.size).toBe(1);
  });
});

it('somebody who stops waiting asks once more, and the session goes on asking', async () => {
  const stop = startCloudCardRecovery(db, LOCATION, service);
  planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 300_000 });
  const waiting = new AbortController();
  setTimeout(() => waiting.abort(), 15_000);
  expect(await payWithin(15_000, { signal: waiting.signal })).toMatchObject({ kind: 'unknown' });
  const tx = unknownTxs(db)[0]!;
  expect(await resolveCloudCardTx(db, tx, LOCATION, service, Date.now())).toBe('still_unknown');
  expect(answerUnknownCard(db, tx.id, 'declined')).toBe(STILL_AT_WORK_TEXT);
  await vi.advanceTimersByTimeAsync(345_000);
  expect(cardTxById(db, tx.id)!.state).toBe('approved');
  stop();
});

it('charges nobody again for an order whose first card may still pay, or has', async () => {
  planCloudCard(cloud, DEVICE, { ends: 'approved', afterMs: 30_000 });
  const waiting = new AbortController();
  setTimeout(() => waiting.abort(), 15_000);
  await payWithin(15_000, { signal: waiting.signal });
  expect(await payWithin(0)).toEqual({ kind: 'refused', reason: 'terminal_busy' });
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await payWithin(0)).toEqual({ kind: 'refused', reason: 'paid_before' });
  expect(cloud.state.cardCloudRequests.size).toBe(1);
  expect(recentTxs(db, 3).map(({ state }) => state)).toEqual(['aborted', 'aborted', 'approved']);
  planCloudCard(cloud, DEVICE, { ends: 'approved' });
  expect(await payWithin(0, { orderId: 'other' })).toMatchObject({ kind: 'approved' });
});

describe('after a power cut', () => {
  async function cutWhilePaying(): Promise<string> {
    const begun = beginCardTx(db, { posId: DEVICE, orderId: 'order', amountCents: 1250 });
    if (!begun.ok) throw new Error(begun.reason);
    const { id } = begun.tx;
    planCloudCard(cloud, DEVICE, { ends: 'approved' });
    await service.request({ ...CHARGE, paymentId: null, clientRequestId: id });
    recoverOnBoot(db);
    return id;
  }

  it('a till that is back before its network asks again until it knows', async () => {
    const id = await cutWhilePaying();
    const { status } = service;
    service.status = vi.fn(offline);
    vi.setSystemTime(Date.now() + 3_600_000);
    const stop = startCloudCardRecovery(db, LOCATION, service);
    await vi.advanceTimersByTimeAsync(59_000);
    expect(service.status).toHaveBeenCalledOnce();
    service.status = status;
    await vi.advanceTimersByTimeAsync(2000);
    expect(cardTxById(db, id)).toMatchObject({ state: 'approved', resolvedBy: 'server' });
    stop();
  });

  it('a request that comes to the cloud after the question about it is asked for again', async () => {
    const id = await cutWhilePaying();
    const { status } = service;
    service.status = vi.fn(status).mockResolvedValueOnce(null);
    const stop = startCloudCardRecovery(db, LOCATION, service);
    await vi.advanceTimersByTimeAsync(11_000);
    expect(cardTxById(db, id)?.state).toBe('approved');
    stop();
  });

  it('a session that is over asks no more, nor does anybody about what the cloud doesn’t know', async () => {
    await cutWhilePaying();
    service.status = vi.fn(offline);
    startCloudCardRecovery(db, LOCATION, service)();
    await vi.advanceTimersByTimeAsync(120_000);
    expect(service.status).toHaveBeenCalledOnce();
    service.status = vi.fn(async () => null);
    vi.setSystemTime(Date.now() + 3_600_000);
    const stop = startCloudCardRecovery(db, LOCATION, service);
    await vi.advanceTimersByTimeAsync(120_000);
    expect(service.status).toHaveBeenCalledOnce();
    expect(unknownTxs(db)).toHaveLength(1);
    stop();
  });
});
