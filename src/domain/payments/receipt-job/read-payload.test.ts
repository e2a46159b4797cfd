/*
 * Runs five payload readers over the same stored text, so that a row proves what a payload yields
 * and also what it must not yield. A separate test does the same for the guard of the urgent
 * message.
 */
import { expect, it } from 'vitest';
import {
  originalReceiptOf,
  paymentTerminalIdOf,
  receiptDocumentOf,
  urgentRequestedAtOf,
  voidLotteryCodeOf,
} from './read-payload';
import { isReceiptUrgentMessage } from './urgent-message';

const document = { amountCents: 1250, method: 'cash', lotteryCode: 'ABCD1234', lines: [] };
const originalReceipt = { fiscalNumber: '42', zRepNumber: '7', fiscalDate: '2026-03-05', printerSerial: '99MEY' };

/**
 * A string goes in untouched, which lets the last row pass text that isn't valid JSON; other
 * values are serialized first, since the readers take text.
 */
const readAll = (payload: unknown) => {
  const text = typeof payload === 'string' ? payload : JSON.stringify(payload);
  return {
    terminal: paymentTerminalIdOf(text),
    urgentAt: urgentRequestedAtOf(text),
    voidLottery: voidLotteryCodeOf(text),
    original: originalReceiptOf(text),
    document: receiptDocumentOf(text),
  };
};
/**
 * Rows list just the fields they expect to be found. Spread over these nulls, a reader that
 * answers when it shouldn't fails the row as well.
 */
const NOTHING = { terminal: null, urgentAt: null, voidLottery: null, original: null, document: null };

// The receipt row has an outer lotteryCode "X" that must stay unread, because voidLotteryCodeOf
// looks at void jobs alone. In the same way the void row's paymentTerminalId has to come back as
// null.
it.each<[string, unknown, object]>([
  [
    'a receipt',
    {
      action: 'print_receipt',
      paymentTerminalId: 'c1',
      urgentRequestedAt: '2026-03-05T20:30:00Z',
      document,
      lotteryCode: 'X',
    },
    { terminal: 'c1', urgentAt: '2026-03-05T20:30:00Z', document },
  ],
  [
    'a void',
    { action: 'void_receipt', paymentTerminalId: 'c1', lotteryCode: 'ABCD1234', originalReceipt },
    { voidLottery: 'ABCD1234', original: originalReceipt },
  ],
  [
    'a receipt with unusable fields',
    {
      action: 'print_receipt',
      paymentTerminalId: '',
      urgentRequestedAt: 'subito',
      document: { ...document, lines: null },
    },
    {},
  ],
  [
    'a void with unusable fields',
    { action: 'void_receipt', lotteryCode: '', originalReceipt: { ...originalReceipt, fiscalNumber: 42 } },
    {},
  ],
  ['a payload emptied by the ledger', { compacted: true, lottery: true }, {}],
  ['a list', [document], {}],
  ['a torn text', '{"action":', {}],
])('reads from %s what it carries', (_name, payload, carried) => {
  expect(readAll(payload)).toEqual({ ...NOTHING, ...carried });
});

it('knows the call for an urgent receipt from anything else', () => {
  const urgent = { paymentId: 'p1', locationId: 'porto', requestedAt: '2026-03-05T20:30:00Z' };
  const message = { type: 'receipt_urgent', urgent };
  // All but the null differ from the valid message in a single field, so each false can be traced
  // to one condition of the guard.
  const others = [
    { ...message, type: 'receipt' },
    { ...message, urgent: [urgent] },
    { ...message, urgent: { ...urgent, requestedAt: '' } },
    { ...message, urgent: { ...urgent, paymentId: '' } },
    null,
  ];
  expect([message, ...others].map(isReceiptUrgentMessage)).toEqual([true, false, false, false, false, false]);
});
