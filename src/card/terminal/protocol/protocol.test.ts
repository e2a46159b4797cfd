import { expect, it } from 'vitest';
import { asciiBytes, readAscii } from './ascii';
import { FrameReader } from './frame-reader';
import { ACK_FRAME, buildFrame, NAK_FRAME } from './framing';
import { buildLastResultPayload, buildPaymentPayload, buildStatusPayload } from './requests';
import { maskPan, parsePaymentResponse, parseStatusResponse } from './responses';

const bytes = (hex: string) => Uint8Array.from(hex.split(' '), (byte) => parseInt(byte, 16));

it('frames what it sends', () => {
  expect(buildFrame(buildStatusPayload())).toEqual(bytes('02 30 30 30 30 30 30 30 30 30 73 03 3D'));
  expect([ACK_FRAME, NAK_FRAME]).toEqual([bytes('06 03 7A'), bytes('15 03 69')]);
});

const display = asciiBytes('  INSERIRE CARTA    ');
const payload = asciiBytes('123456780E00');
const frame = buildFrame(payload);
const endless = new Uint8Array(1001).fill(0x41);

it.each<[string, Uint8Array[], unknown[]]>([
  ['an acknowledgement in two pieces', [bytes('06'), bytes('03 7A')], ['ack']],
  ['a bare one before a keepalive', [bytes('06 7A')], ['ack', 'keepalive']],
  ['a bare one before a frame', [bytes('15'), frame], ['nak', payload]],
  ['a frame in three pieces', [frame.subarray(0, 5), frame.subarray(5, -1), frame.subarray(-1)], [payload]],
  ['a garbled frame', [Uint8Array.of(...frame.subarray(0, -1), 0)], [['garbled', payload]]],
  ['a display line', [Uint8Array.of(1, ...display, 4)], ['  INSERIRE CARTA    ']],
  [
    'a broken one before a frame',
    [Uint8Array.of(1, ...frame, ...endless.subarray(0, 7))],
    [1, payload, ...Array(7).fill(0x41)],
  ],
  ['a frame without end', [bytes('02'), endless, bytes('04')], [2, ...endless, 'eot']],
  ['the longest frame', [buildFrame(endless.subarray(1))], [endless.subarray(1)]],
])('reads %s', (_name, chunks, expected) => {
  const reader = new FrameReader();
  const seen = chunks
    .flatMap((chunk) => reader.push(chunk))
    .map((event) => {
      if (event.kind === 'frame') return event.lrcOk ? event.payload : ['garbled', event.payload];
      return event.kind === 'display' ? event.text : event.kind === 'stray' ? event.byte : event.kind;
    });
  expect(seen).toEqual(expected);
});

it('writes requests byte by byte', () => {
  const sender = { terminalId: '123', cashRegisterId: '7' };
  const text = 'Caffè Più – 5€ ‘A’ ß🍕';
  expect(readAscii(buildPaymentPayload({ ...sender, amountCents: 1250, printText: text }))).toBe(
    `000001230P000000070000000001250${"Caffe Piu - 5E 'A'".padEnd(128)}000000000`,
  );
  expect(buildPaymentPayload({ ...sender, amountCents: 1, printText: 'x'.repeat(200) })).toHaveLength(168);
  expect(readAscii(buildLastResultPayload(sender))).toBe('000001230G000000070000');
});

it.each([
  [{ terminalId: '123456789' }, 'terminal_id_invalid'],
  [{ terminalId: '12A4' }, 'terminal_id_invalid'],
  [{ cashRegisterId: '' }, 'cash_register_id_invalid'],
  [{ amountCents: 0 }, 'amount_out_of_range'],
  [{ amountCents: 100_000_000 }, 'amount_out_of_range'],
])('refuses %o', (wrong, rule) => {
  const request = { terminalId: '1', cashRegisterId: '1', amountCents: 1, printText: '', ...wrong };
  expect(() => buildPaymentPayload(request)).toThrow(rule);
});

const answered = (text: string) => parsePaymentResponse(asciiBytes(text));
const PAID = '123456780V000005333171020004321ICCA000010000000188105000001000123000000';

it('reads how a payment ended, and never the whole card number', () => {
  expect(answered(PAID)).toEqual({
    outcome: 'approved',
    resultCode: '00',
    messageCode: 'V',
    terminalId: '12345678',
    maskedPan: '****4321',
    txType: 'ICC',
    authCode: 'A00001',
    declineReason: null,
    cardType: '1',
    acquirerId: '88105000001',
    stan: '000123',
    onlineId: null,
  });
  expect(answered('123456780E05CARTA SCADUTA           ')).toMatchObject({
    outcome: 'declined',
    declineReason: 'CARTA SCADUTA',
    maskedPan: null,
    stan: null,
  });
  expect(answered('123456780E12')).toMatchObject({ outcome: 'unknown', declineReason: null });
  expect(answered(PAID.replace('V', 'X'))).toBeNull();
  expect(answered('123456780E0')).toBeNull();
  expect(['0000 5333 1710', '12', 'no card'].map(maskPan)).toEqual(['****1710', null, null]);
});

it('reads what a terminal says of itself', () => {
  const status = `123456780s${' '.repeat(10)}22122620302`;
  const read = { terminalId: '12345678', dateTime: '2212262030', statusCode: '2', swRelease: null };
  expect(parseStatusResponse(asciiBytes(status))).toEqual(read);
  expect(parseStatusResponse(asciiBytes(`${status}7.12 `))).toEqual({ ...read, swRelease: '7.12' });
  expect(parseStatusResponse(asciiBytes(status.slice(0, -1)))).toBeNull();
});
