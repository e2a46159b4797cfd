/** "select" takes one line at most. */
export type QuoteGroupSelection = 'checkbox' | 'select';

export type QuoteLineKind = 'item' | 'note' | 'section';

export type QuoteBillingMode = 'fixed_price' | 'time_and_materials';

/** Lines that the customer chooses from. */
export interface QuoteGroup {
  id: string;
  selection: QuoteGroupSelection;
  /** At least one of its lines must be chosen. */
  required: boolean;
}

export interface QuoteLine {
  id: string;
  kind: QuoteLineKind;
  /** Null for a line that is always part of the quote. */
  groupId: string | null;
  defaultSelected: boolean;
  quantity: number;
  unitNetCents: number;
  /** In basis points. */
  vatRate: number;
  /** Why the line bears no VAT, such as "N2.2". */
  natura: string | null;
  billingMode: QuoteBillingMode;
}
