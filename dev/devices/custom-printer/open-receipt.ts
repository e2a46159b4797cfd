/*
 * Builds up one receipt and refuses any step that breaks its sums or its order. Sales raise the
 * running total and discounts lower it, both also booked per department where one is given;
 * payment ends both, and close hands out the finished receipt. Refusals go through must, which
 * throws a PrinterError with the status to answer.
 */
import { PrinterError, REFUSED } from '../fiscal-printer/printer-error';
import type { Receipt } from '../fiscal-printer/read-receipt';

export function must(holds: boolean, status: number = REFUSED.wrongValue): asserts holds {
  if (!holds) throw new PrinterError(status);
}

interface Sale {
  description: string;
  thousandths: number;
  unitPriceCents: number;
  department: number;
}

/** A receipt on its way: the printer adds it up itself and takes no payment below what it comes to. */
export class OpenReceipt {
  private readonly receipt: Omit<Receipt, 'payment'> = {
    items: [],
    discounts: [],
    customerFiscalId: null,
    lotteryCode: null,
    totalCents: 0,
  };
  private payment: Receipt['payment'] | null = null;
  /** What each department has sold so far. */
  private readonly departments = new Map<number, number>();

  sell({ thousandths, ...sale }: Sale): void {
    this.mustBeUnpaid();
    must(sale.department >= 1 && sale.description !== '' && thousandths > 0);
    // Quantities come in thousandths: 1500 at 250 cents is 375000 / 1000 = 375 cents. Rounding
    // each line keeps the total in whole cents.
    const amountCents = Math.round((thousandths * sale.unitPriceCents) / 1000);
    this.receipt.items.push({ ...sale, quantity: thousandths / 1000, amountCents });
    this.receipt.totalCents += amountCents;
    this.addTo(sale.department, amountCents);
  }

  takeOff(description: string, amountCents: number, department?: number): void {
    this.mustBeUnpaid();
    if (department !== undefined) this.addTo(department, -amountCents);
    must(amountCents > 0 && amountCents <= this.receipt.totalCents);
    this.receipt.discounts.push({ description, amountCents });
    this.receipt.totalCents -= amountCents;
  }

  name(customerFiscalId: string): void {
    // A receipt carries a fiscal id or a lottery code, not both: whichever is set first shuts the
    // other out.
    must(this.receipt.lotteryCode === null, REFUSED.sequence);
    must(/^(\d{11}|[A-Z0-9]{16})$/.test(customerFiscalId), REFUSED.wrongFiscalId);
    this.receipt.customerFiscalId = customerFiscalId;
  }

  play(lotteryCode: string): void {
    must(this.receipt.customerFiscalId === null, REFUSED.sequence);
    must(/^[A-Z0-9]{8}$/.test(lotteryCode));
    this.receipt.lotteryCode = lotteryCode;
  }

  pay(payment: Receipt['payment']): void {
    this.mustBeUnpaid();
    must(payment.amountCents >= this.receipt.totalCents);
    this.payment = payment;
  }

  close(): Receipt {
    // must also narrows the type, so the payment returned below is known not to be null.
    must(this.payment !== null && this.receipt.items.length > 0, REFUSED.sequence);
    return { ...this.receipt, payment: this.payment };
  }

  private addTo(department: number, amountCents: number): void {
    // A department unseen so far starts at 0, so a discount there is refused; one that sold 500
    // can lose 500 but not 501.
    const sold = (this.departments.get(department) ?? 0) + amountCents;
    must(sold >= 0);
    this.departments.set(department, sold);
  }

  private mustBeUnpaid(): void {
    must(this.payment === null, REFUSED.sequence);
  }
}
