import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { setGraphqlEndpoint } from '../../api/execute-graphql';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { readCustomer } from '../../store/customers/customers';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { classifyScannedQr, shortLinkCodeOf } from './classify-scanned-qr';
import { createCodeHandler, type WantedCodes } from './code-handler';
import { createPresenceGate } from './presence-gate';
import { readAccountQr } from './read-account-qr';

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
});

const CARD = `eyJ2IjoxLCJhIjoi.${'0a'.repeat(32)}`;
const INVOICING = JSON.stringify({ anag: { cf: 'ABC' } });

it.each([
  [INVOICING, 'fiscal'],
  [` ${CARD}\n`, 'account'],
  [CARD.toUpperCase(), 'other'],
  ['https://app.test/r/ab1', 'shortLink'],
  ['pran z000 0001', 'voucher'],
  ['PRAN-Z000-0001', 'other'],
  ['PRANZ000000I', 'other'],
])('%s is a code of the kind %s', (text, kind) => {
  expect(classifyScannedQr(text, ['app.test'])).toBe(kind);
});

it.each([
  ['https://APP.test/r/Ab1?x=1#y', 'ab1'],
  ['http://app.test/r/ab1', null],
  ['https://app.test:8443/r/ab1', null],
  ['https://app.test@evil.test/r/ab1', null],
  ['https://app.test/r/ab1/x', null],
  ['https://app.test/x/ab1', null],
  ['https://app.test/r/ab', null],
  ['not an address', null],
])('the link %s has the code %s', (text, code) => {
  expect(shortLinkCodeOf(text, ['app.test'])).toBe(code);
});

it('asks about one voucher at a time, and about the same one only after a pause', () => {
  let now = 10_000;
  const gate = createPresenceGate(() => now);
  expect([gate.tryStart('a'), gate.tryStart('b')]).toEqual([true, false]);
  gate.finish();
  now += 2999;
  expect(gate.tryStart('a')).toBe(false);
  now += 1;
  expect(gate.tryStart('a')).toBe(true);
  gate.finish();
  expect(gate.tryStart('b')).toBe(true);
});

const wanting = (wanted: Partial<WantedCodes>) => {
  const show = vi.fn<(notice: { text: string }) => void>();
  const onData = vi.fn<WantedCodes['onData']>();
  const { handle } = createCodeHandler({ onData, ...wanted }, show);
  return { handle, onData, shown: () => show.mock.calls.map(([{ text }]) => text) };
};

it('hands over the first code where any will do', async () => {
  const onCode = vi.fn<(text: string) => void>();
  const { handle } = wanting({ onCode });
  for (const text of ['', ' first ', 'second']) await handle(text);
  expect(onCode.mock.calls).toEqual([[' first ']]);
});

it('gives each code to whom it is for', async () => {
  const onAccountQr = vi.fn<(token: string) => void>();
  const onRefused = vi.fn<(outcome: object) => void>();
  const redeem = async () => ({ kind: 'used' });
  const { handle, onData, shown } = wanting({
    onAccountQr,
    mealVoucher: { redeem, onRefused, onValid: () => expect.unreachable() },
  });
  for (const text of ['PRANZ0000001', ` ${CARD}`, CARD, INVOICING, 'menu']) await handle(text);
  expect(onAccountQr.mock.calls).toEqual([[CARD]]);
  expect(onRefused).toHaveBeenCalledOnce();
  expect(onData).toHaveBeenCalledWith(expect.objectContaining({ fiscalCode: 'ABC' }));
  expect(shown()).toEqual(['Sto verificando il buono…']);
});

it.each([
  [{ data: { redeemLegacyPresence: { status: 'CONFIRMED' } } }, 'Buono confermato'],
  [{ data: { redeemLegacyPresence: { status: 'USED' } } }, 'Buono già usato oggi'],
  [{ errors: [{ message: '', extensions: { code: 'PERMISSION_DENIED' } }] }, 'Questo non è il QR'],
  [{ errors: [{ message: '' }] }, 'Non è stato possibile verificare il buono'],
  [new TypeError('Failed to fetch'), 'Serve la connessione'],
  [new GraphqlRequestError('late', { timedOut: true }), 'se risulta già usato, l’uso era andato a buon fine'],
])('a presence answered with %j: %s', async (answer, text) => {
  setGraphqlEndpoint('https://cloud.test', { getIdToken: async () => 'token' });
  vi.stubGlobal('fetch', async () => {
    if (answer instanceof Error) throw answer;
    return Response.json(answer);
  });
  const onConfirmed = vi.fn<(message: string) => void>();
  const { handle, shown } = wanting({ legacyPresence: { locationId: 'porto', onConfirmed } });
  await handle('MENSA-1');
  expect([...shown(), ...onConfirmed.mock.calls.flat()].at(-1)).toContain(text);
  vi.unstubAllGlobals();
});

it('reads a card, keeps its owner, and says why it cannot', async () => {
  const { db, cloud } = openTillWithCloud();
  const [card] = [...cloud.state.guestAccounts];
  const read = (token: string, executor = executorAs(cloud, 'marta')) =>
    readAccountQr(executor, db, { locationId: 'porto', token });
  const reading = await read(card!.id);
  expect(reading).toMatchObject({ kind: 'ok', outcome: 'created' });
  expect(reading.kind === 'ok' && readCustomer(db, 'porto', reading.customerId)).toMatchObject({ firstName: 'Irene' });
  expect(await read('worn out')).toMatchObject({ kind: 'refused', rule: 'account_qr_invalid' });
  const failing = (error: Error) => ({ execute: () => Promise.reject(error) });
  expect(await read(card!.id, failing(new TypeError('cut')))).toMatchObject({ kind: 'offline' });
  const late = new GraphqlRequestError('late', { timedOut: true });
  expect(await read(card!.id, failing(late))).toMatchObject({ kind: 'timeout' });
});
