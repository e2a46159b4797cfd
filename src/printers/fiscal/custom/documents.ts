import { fiscalDescription } from '../documents/printed-text';
import type { FiscalPaymentKind, ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { DECLARATION, element } from './elements';

const PAYMENT_TYPES: Record<FiscalPaymentKind, number> = {
  cash: 1,
  check: 2,
  card: 3,
  ticket: 4,
  invoice_to_follow: 12,
  multi_use_voucher: 14,
};

const FISCAL_ID_COMMANDS = { vatNumber: '1060', fiscalCode: '1061' };

const document = (root: string, elements: readonly string[]) =>
  [DECLARATION, `<${root}>`, ...elements.map((line) => `  ${line}`), `</${root}>`].join('\n');

/** Amounts go as cents, quantities as thousandths. */
export function receiptBody(receipt: ReceiptDocument): string {
  const { customerFiscalId, lotteryCode, items, discounts, payment } = receipt;
  const elements = [element('beginFiscalReceipt')];
  if (customerFiscalId) {
    const command = FISCAL_ID_COMMANDS[customerFiscalId.type];
    elements.push(element('directIO', { command, data: `01${customerFiscalId.value}` }));
  }
  if (lotteryCode !== null) elements.push(element('setLotteryCode', { code: lotteryCode }));
  for (const { description, quantity, unitPriceCents, department } of items) {
    const item = {
      description: fiscalDescription(description),
      unitPrice: Math.round(unitPriceCents),
      department,
      idVat: department,
      quantity: Math.round(quantity * 1000),
    };
    elements.push(element('printRecItem', item));
  }
  for (const { description, amountCents } of discounts) {
    const discount = {
      adjustmentType: 3,
      description: fiscalDescription(description),
      amount: Math.round(amountCents),
    };
    elements.push(element('printRecItemAdjustment', discount));
  }
  const total = {
    description: fiscalDescription(payment.description),
    payment: Math.round(payment.amountCents),
    paymentType: PAYMENT_TYPES[payment.kind],
  };
  elements.push(element('printRecTotal', total), '<endFiscalReceiptCut paymentDetails="2" />');
  return document('printerFiscalReceipt', elements);
}

export function voidBody(receipt: VoidRef): string {
  const { zRepNumber, fiscalNumber, fiscalDate, printerSerialNumber, lotteryCode } = receipt;
  const annulment = {
    docRefZ: zRepNumber,
    docRefNumber: fiscalNumber,
    docDate: fiscalDate.slice(0, 4) + fiscalDate.slice(6),
    printPreview: 0,
    fiscalSerial: printerSerialNumber,
    codLottery: lotteryCode,
    checkOnly: 0,
  };
  return document('printerFiscalReceipt', [element('beginRtDocAnnulment', annulment)]);
}

export const reportBody = (report: 'printXReport' | 'printZReport'): string =>
  document('printerFiscalReport', [element(report)]);
