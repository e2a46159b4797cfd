import { idOf } from '../../../platform/random/id-of';
import { newId } from '../../../platform/random/new-id';
import { commandRecord } from './command-record';

export type FiscalDocumentKind = 'sale' | 'void';

interface OnPayment {
  paymentId: string;
  locationId: string;
  occurredAt: string;
}

interface OnDocument extends OnPayment {
  kind: FiscalDocumentKind;
}

const document = ({ paymentId, locationId, kind }: OnDocument) => ({ paymentId, locationId, kind });

export interface PrintedReceipt extends OnDocument {
  fiscalNumber: string;
  fiscalDate: string;
  zRepNumber: string;
  printerSerial: string;
}

export const recordPrintedReceiptCommand = (on: PrintedReceipt) =>
  commandRecord('recordPrintedReceipt', on.paymentId, on.occurredAt, {
    ...document(on),
    fiscalNumber: on.fiscalNumber,
    fiscalDate: on.fiscalDate,
    zRepNumber: on.zRepNumber,
    printerSerial: on.printerSerial,
  });

export const recordReceiptSentToPrinterCommand = (on: OnDocument & { printerId: string }) =>
  commandRecord('recordReceiptSentToPrinter', on.paymentId, on.occurredAt, {
    ...document(on),
    printerId: on.printerId,
    occurredAt: on.occurredAt,
  });

export interface ReceiptPrintFailure extends OnDocument {
  /** "uncertain" when the printer may have issued the document all the same. */
  failure: 'refused' | 'uncertain';
  reason: string;
  detail?: string | null;
  printerId?: string | null;
}

export const recordReceiptPrintFailureCommand = (on: ReceiptPrintFailure) =>
  commandRecord('recordReceiptPrintFailure', on.paymentId, on.occurredAt, {
    ...document(on),
    failure: on.failure,
    reason: on.reason,
    detail: on.detail || undefined,
    printerId: on.printerId ?? undefined,
    occurredAt: on.occurredAt,
  });

/** Has a lane of its own: somebody is waiting at the counter, and the payment's reports may be stuck. */
export const requestUrgentReceiptCommand = ({ paymentId, locationId, occurredAt }: OnPayment) =>
  commandRecord('requestUrgentReceipt', `urgent:${paymentId}`, occurredAt, { paymentId, locationId });

interface DigitalCopy<Variables> {
  variables: Variables;
  occurredAt: string;
}

export const attachReceiptDigitalCopyCommand = <Variables extends { paymentId: string }>(on: DigitalCopy<Variables>) =>
  commandRecord('attachReceiptDigitalCopy', digitalCopyLane(on), on.occurredAt, { ...on.variables });

export const recordReceiptDigitalCopyFailureCommand = <Variables extends { paymentId: string }>(
  on: DigitalCopy<Variables>,
) => commandRecord('recordReceiptDigitalCopyFailure', digitalCopyLane(on), on.occurredAt, { ...on.variables });

const digitalCopyLane = ({ variables }: DigitalCopy<{ paymentId: string }>) => `digitalcopy:${variables.paymentId}`;

interface OnPrinter {
  locationId: string;
  printerId: string;
  terminalId: string | null;
}

const printer = ({ locationId, printerId, terminalId }: OnPrinter) => ({
  locationId,
  printerId,
  terminalId: terminalId ?? undefined,
});

interface FiscalDayClose extends OnPrinter {
  zNumber: string | null;
  closedAt: string;
  /** Of the printer. With it every device that tells of the closure tells the same, and the cloud takes it once. */
  serialNumber?: string | null;
}

export function recordFiscalDayCloseCommand({ serialNumber, ...on }: FiscalDayClose) {
  const id = serialNumber && on.zNumber ? idOf(`Z ${Number(on.zNumber)} ${serialNumber}`) : newId();
  const variables = { id, ...printer(on), zNumber: on.zNumber || undefined, closedAt: on.closedAt };
  return { ...commandRecord('recordFiscalDayClose', `fiscalclose:${id}`, on.closedAt, variables), id };
}

/** The daily closing as the fiscal printer remembers it. */
export interface ZReport {
  zNumber: string;
  /** The printer's own clock, in its own writing. */
  closedAt: string;
  serialNumber: string | null;
  grossCents: number;
  netCents: number;
  documentCount: number | null;
  departments: readonly ZReportDepartment[];
}

export interface ZReportDepartment {
  department: number;
  grossCents: number;
  netCents: number;
  vatBasisPoints: number;
}

export function recordFiscalZReportCommand({ report, ...on }: OnPrinter & { report: ZReport }) {
  const lane = `zreport:${on.printerId}:${report.zNumber}`;
  return commandRecord('recordFiscalZReport', lane, new Date(report.closedAt).toISOString(), {
    ...printer(on),
    zNumber: report.zNumber,
    closedAt: report.closedAt,
    serialNumber: report.serialNumber ?? undefined,
    grossCents: report.grossCents,
    netCents: report.netCents,
    documentCount: report.documentCount ?? undefined,
    departments: report.departments.map(({ department, grossCents, netCents, vatBasisPoints }) => ({
      department,
      grossCents,
      netCents,
      vatBasisPoints,
    })),
  });
}
