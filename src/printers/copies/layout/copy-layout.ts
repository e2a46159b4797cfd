import { formatCentsAsEuro } from '../../fiscal/documents/printed-text';

export type TextStyle = 'heading' | 'tall' | 'bold' | 'plain';

/** What stands on a sheet for the guest, from top to bottom. */
export type CopyLayout = readonly CopyItem[];

export type CopyItem =
  | { kind: 'text'; text: string; style: TextStyle; align: 'left' | 'center' }
  | { kind: 'total'; label: string; amount: string }
  | { kind: 'qr'; value: string; size: number; model: 2 | null }
  | { kind: 'rule' }
  /** White on black. */
  | { kind: 'notice'; text: string };

const paragraph =
  (align: 'left' | 'center') =>
  (text: string, style: TextStyle = 'plain'): CopyItem => ({ kind: 'text', text, style, align });

export const left = paragraph('left');
export const centred = paragraph('center');

export const BLANK = left('');

export const euro = (cents: number): string => formatCentsAsEuro(cents, '.');

export const total = (label: string, cents: number): CopyItem => ({ kind: 'total', label, amount: euro(cents) });

/** The value always has its place; the label gets what is left. */
export function twoColumns(label: string, value: string, lineWidth: number): CopyItem {
  const shown = label.slice(0, Math.max(0, lineWidth - value.length - 1));
  return left(shown + value.padStart(Math.max(value.length + 1, lineWidth - shown.length)));
}
