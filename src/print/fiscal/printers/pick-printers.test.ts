import { expect, it } from 'vitest';
import { pickPrintersForJob, type PrinterRequest } from './pick-printers';

const own = { id: 'own', terminalId: 'till', enabled: true, serialNumber: 'AAA' };
const shared = { id: 'shared', terminalId: null, enabled: true, serialNumber: ' BBB ' };
const second = { id: 'second', terminalId: null, enabled: true, serialNumber: null };
const foreign = { id: 'foreign', terminalId: 'bar', enabled: true, serialNumber: 'BBB' };
const ALL = [own, shared, second, foreign];
const WITH_OWN_OFF = [{ ...own, enabled: false }, shared];

const receipt = (ownPayment: boolean, paymentTerminalId?: string): PrinterRequest => ({
  kind: 'receipt',
  ownPayment,
  paymentTerminalId,
});
const voided = (printerSerial: string, salePrinterId: string | null = null): PrinterRequest => ({
  kind: 'void',
  printerSerial,
  salePrinterId,
});

it.each<[what: string, isFiscalHub: boolean, request: PrinterRequest, printers: typeof ALL, picked: string[]]>([
  ['a till prints on its own', false, receipt(false), ALL, ['own']],
  ['the hub prints its own payments on its own', true, receipt(true), ALL, ['own']],
  ['the hub shares when its own is off', true, receipt(true), WITH_OWN_OFF, ['shared']],
  ['the hub prints for others on the shared ones', true, receipt(true, 'bar'), ALL, ['shared', 'second']],
  ['the till named by the job counts', true, receipt(false, 'till'), ALL, ['own']],
  ['a void goes where the receipt was printed', true, voided('BBB', 'own'), ALL, ['own']],
  ['or to the printer with that serial', true, voided('BBB'), ALL, ['shared']],
  ['or to one whose serial nobody knows', true, voided('ZZZ'), ALL, ['second']],
  ['but never to one that can’t have printed it', false, voided('ZZZ'), ALL, []],
])('%s', (_what, isFiscalHub, request, printers, picked) => {
  const till = { terminalId: 'till', isFiscalHub };
  expect(pickPrintersForJob(request, till, printers).map(({ id }) => id)).toEqual(picked);
});
