import { createServer, type AddressInfo } from 'node:net';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { startCardTerminal, type CardTerminal } from '../../../dev/devices/card-terminal/card-terminal';
import type { CardPlan } from '../../../dev/devices/card-terminal/plan';
import type { LocalDb } from '../../store/local-db';
import { tillWithCardTerminal } from '../card-fixtures';
import type { CardChargeRequest, CardStage } from '../card-payment-outcome';
import { answerUnknownCard } from '../diagnostics/settle-unknown-card';
import { activeTxForPos, recentTxs, unknownTxs } from '../ledger/card-tx';
import { askLastCardResult, probeCardTerminal } from './ask-card-terminal';
import { connectOverTcp } from './connect-over-tcp';
import { payWithCard } from './pay-with-card';

let terminal: CardTerminal;
let db: LocalDb;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  terminal = await startCardTerminal();
  db = tillWithCardTerminal({ port: terminal.port });
});
afterEach(() => terminal.stop());

const pay = (request: Partial<CardChargeRequest> = {}) =>
  payWithCard(db, { orderId: 'order', amountCents: 1250, printText: 'Tavolo 4', ...request });

/** Stops waiting once the terminal has the amount. */
async function payImpatiently() {
  const waiting = new AbortController();
  const onState = (stage: CardStage) => stage === 'awaiting_result' && waiting.abort();
  const outcome = await pay({ signal: waiting.signal, onState });
  expect(outcome).toMatchObject({ kind: 'unknown', reason: 'aborted_after_ack' });
  return outcome.kind === 'unknown' ? outcome.tx.id : '';
}

it.each<[CardPlan, object]>([
  [
    { ends: 'approved', afterMs: 20 },
    { kind: 'approved', authCode: 'A00001', maskedPan: '****4321', stan: '000001' },
  ],
  [{ ends: 'declined' }, { kind: 'declined', resultCode: '01', declineReason: 'CARTA RIFIUTATA' }],
  [{ ends: 'approved', says: 'garbled' }, { kind: 'approved' }],
  [
    { ends: 'approved', says: 'cut' },
    { kind: 'unknown', reason: 'connection_lost' },
  ],
  [
    { ends: 'approved', says: 'unclear' },
    { kind: 'unknown', reason: 'unreadable_response' },
  ],
])('a payment with %o', async (plan, outcome) => {
  terminal.next(plan);
  expect(await pay()).toMatchObject(outcome);
  expect(terminal.journal).toMatchObject([{ amountCents: 1250, printText: 'Tavolo 4' }]);
  expect(activeTxForPos(db, 'pos')).toBeNull();
});

it('says what it is about, whoever listens badly', async () => {
  terminal.next({ ends: 'approved' });
  const stages: CardStage[] = [];
  const onState = (stage: CardStage) => {
    stages.push(stage);
    throw new Error('nobody there');
  };
  expect(await pay({ onState })).toMatchObject({ kind: 'approved' });
  expect(stages).toEqual(['preparing', 'sent', 'awaiting_result']);
});

it('charges nothing that it can’t write down as sent', async () => {
  db.exec(
    `CREATE TRIGGER full BEFORE INSERT ON card_tx WHEN NEW.state = 'sent' BEGIN SELECT RAISE(ABORT, 'full'); END`,
  );
  expect(await pay()).toMatchObject({ kind: 'aborted' });
  expect(recentTxs(db, 1)).toMatchObject([{ state: 'aborted' }]);
  expect(terminal.desk.waiting()).toBeNull();
  expect(terminal.journal).toEqual([]);
});

it('a terminal that is off was charged nothing', async () => {
  await terminal.stop();
  expect(await pay()).toMatchObject({ kind: 'unreachable' });
  expect(recentTxs(db, 1)).toMatchObject([{ state: 'aborted', declineReason: 'unreachable' }]);
});

describe('a guest who pays after the till has stopped waiting', () => {
  const guestPays = () => terminal.desk.act('approved');

  it('has paid, for whoever asks', async () => {
    const id = await payImpatiently();
    expect(await probeCardTerminal(db)).toEqual({ kind: 'refused', reason: 'terminal_busy' });
    const asked = askLastCardResult(db, id);
    guestPays();
    expect(await asked).toBe('resolved');
    expect(recentTxs(db, 1)).toMatchObject([{ id, state: 'approved', authCode: 'A00001' }]);
  });

  it('is noted when nobody asks, whatever somebody has said too early', async () => {
    const id = await payImpatiently();
    expect(answerUnknownCard(db, id, 'declined')).toContain('ancora in mano');
    guestPays();
    await vi.waitFor(() => expect(recentTxs(db, 1)).toMatchObject([{ state: 'approved' }]));
  });

  it('may still be looking for the card when somebody asks', async () => {
    const id = await payImpatiently();
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const asked = askLastCardResult(db, id);
    await vi.advanceTimersByTimeAsync(10_000);
    vi.useRealTimers();
    expect(await asked).toBe('still_at_work');
  });

  it('leaves the line to the next charge', async () => {
    await payImpatiently();
    const next = pay({ amountCents: 300 });
    expect(await next).toMatchObject({ kind: 'declined', declineReason: 'TERMINALE OCCUPATO' });
    expect(unknownTxs(db)).toMatchObject([{ amountCents: 1250 }]);
  });
});

it('asks the terminal later how a charge ended', async () => {
  terminal.next({ ends: 'approved', says: 'unclear' });
  terminal.next({ ends: 'approved', says: 'unclear_without_stan' });
  for (const verdict of ['resolved', 'unproven']) {
    await pay();
    expect(await askLastCardResult(db, unknownTxs(db)[0]!.id)).toBe(verdict);
  }
  expect(recentTxs(db, 2).map(({ state }) => state)).toEqual(['unknown', 'approved']);
});

it('hears from the terminal how it is', async () => {
  expect(await probeCardTerminal(db)).toMatchObject({ kind: 'reachable', statusCode: '2', swRelease: '7.12' });
});

it('hangs up on a terminal that never does', async () => {
  let cutOff = () => {};
  const wasCutOff = new Promise<void>((resolve) => (cutOff = resolve));
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    const beat = setInterval(() => socket.write('z'), 100);
    socket.resume().on('error', () => {
      clearInterval(beat);
      cutOff();
    });
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const line = await connectOverTcp('127.0.0.1', (server.address() as AddressInfo).port, 1000);
  const ended = new Promise((resolve) => line.onClose(resolve));
  line.close();
  expect(await ended).toBeNull();
  await wasCutOff;
  server.close();
});
