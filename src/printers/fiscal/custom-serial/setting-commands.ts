import { customDateTime } from '../custom/settings-rules';
import type { VatSlot } from '../custom/vat-slot';
import { digits, textField } from './serial-text';

// Their texts have been checked, or come from the printer itself.

export const readVatSlot = (slot: number): string => `7112${digits(slot, 2)}`;

/** The slot keeps what else it says. */
export const setVatSlot = (slot: number, basisPoints: number, { exemptCode, description }: VatSlot): string =>
  `7113${digits(slot, 2)}${digits(basisPoints, 4)}${exemptCode}${textField(description)}`;

export const setDepartment = (department: number, vatIndex: number, description: string): string =>
  `7009${digits(department, 2)}${textField(description)}00000${digits(vatIndex, 2)}`;

export const setHeaderLine = (row: number, text: string): string => `6302${row}1${textField(text)}`;
export const SAVE_HEADER = '63031';
export const DISCARD_HEADER = '63030';

export const setClock = (at: string): string => `2001${customDateTime(at)}`;
