import type { CustomerRecord } from '../../store/customers/records';

export interface CustomerFieldProps {
  /** The customer chosen now. */
  customerId: string | null;
  /** For a fiscal document: only customers whom it can name may be chosen. */
  forInvoice: boolean;
  /** The document can be nothing but an invoice. */
  invoiceOnly?: boolean;
  onPick(customerId: string | null): void;
  /** The search has the focus, or no longer has it. */
  onSearchFocusChange?(focused: boolean): void;
  /** What stands in the search; nothing once it is gone. */
  onSearchTextChange?(text: string): void;
  /** Finds customers by the people who belong to them too. */
  searchContacts?: boolean;
  /** Leaves out the reading of codes. */
  hideQr?: boolean;
  /** Commands about a customer are waiting to leave. */
  onQueued(): void;
  /** The chosen customer was corrected. */
  onEdited?(): void;
  /** Makes a new customer in place of the field's own form, starting from what was searched for. */
  onRequestNew?(text: string): void;
  /** Corrects a customer in place of the field's own form. */
  onRequestEdit?(customer: CustomerRecord): void;
  /** Stands under the name of the chosen customer in place of their fiscal data. */
  pickedDetails?: string;
}
