import type { CloudModule, RootField } from '../../cloud-module';
import type { CloudContext } from '../../context';
import { attachDigitalCopy, documentAt } from './digital-copy';
import { fiscalDaySummary, recordDayClose, recordZReport, requirePrinter } from './fiscal-day';
import {
  recordPrintedReceipt,
  recordPrintFailure,
  recordSentToPrinter,
  reportedReceipt,
  requestUrgentReceipt,
  type OfReceipt,
} from './reports';
import { discardReceipt, receiptStates, reprintReceipt, rerouteToHub } from './unprinted';

/** Whoever may take money may say what became of its receipt. */
const report = <Input>(record: (input: Input, context: CloudContext) => unknown): RootField => ({
  needs: 'payment.write',
  resolve: ({ input }: { input: Input }, context) => record(input, context),
});

const decide = <Input>(
  needs: 'hub.control' | 'payment.refund',
  settle: (input: Input, context: CloudContext) => unknown,
) => ({ needs, resolve: ({ input }: { input: Input }, context) => settle(input, context) }) satisfies RootField;

/** Nothing is kept of these: it is the back office that reads them. */
const ofPrinters = <Input extends { locationId: string }>(
  printersOf: (input: Input) => (string | null)[],
): RootField => ({
  needs: 'device.read',
  resolve: ({ input }: { input: Input }, context) => {
    for (const printerId of printersOf(input)) {
      if (printerId) requirePrinter(context, { locationId: input.locationId, printerId });
    }
    return true;
  },
});

export const receiptsModule = {
  Query: {
    receiptsByPayments: { needs: 'payment.write', resolve: receiptStates },
    rtDocumentContent: { needs: 'device.read', resolve: documentAt },
    fiscalDaySummary: { needs: 'fiscalDay.close', resolve: fiscalDaySummary },
  },
  Mutation: {
    recordPrintedReceipt: report(recordPrintedReceipt),
    recordReceiptSentToPrinter: report(recordSentToPrinter),
    recordReceiptPrintFailure: report(recordPrintFailure),
    attachReceiptDigitalCopy: report(attachDigitalCopy),
    recordReceiptDigitalCopyFailure: report((input: OfReceipt, context) => reportedReceipt(context, input)),
    requestUrgentReceipt: report(requestUrgentReceipt),
    reprintReceipt: decide('hub.control', reprintReceipt),
    discardReceipt: decide('payment.refund', discardReceipt),
    rerouteReceiptsToHub: decide('hub.control', rerouteToHub),
    recordFiscalDayClose: report(recordDayClose),
    recordFiscalZReport: report(recordZReport),
    reportFiscalPrinterHealth: ofPrinters(({ printerId }: { locationId: string; printerId: string }) => [printerId]),
    reportRtReconciliation: ofPrinters(({ rows }: { locationId: string; rows: { printerId: string | null }[] }) =>
      rows.map(({ printerId }) => printerId),
    ),
  },
} satisfies CloudModule;
