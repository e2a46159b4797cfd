import type { ZReport } from './fiscal-memory';

const amount = (cents: number) => (cents / 100).toFixed(2);

/** The last Z report, as a browser on the restaurant's network can read it. */
export const zReportJson = ({ zNumber, at, grossCents, documentCount }: ZReport, serialNumber: string): string =>
  JSON.stringify({
    zRepNumber: String(zNumber).padStart(4, '0'),
    recDate: new Date(at).toISOString(),
    serialNumber,
    grossDailyAmount: amount(grossCents),
    netDailyAmount: amount(Math.round(grossCents / 1.1)),
    recNumber: String(documentCount),
    department: [
      { dep: '2', grossAmount: amount(grossCents), netAmount: amount(Math.round(grossCents / 1.1)), vatRate: '10.00' },
    ],
  });
