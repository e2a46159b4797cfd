import { joined } from '../joined';

/** A line of an order as the cloud tells it. */
export interface SoldLine {
  id: string;
  parentOrderItemId?: string | null;
  type: string;
  status: string;
  name: string;
  note?: string | null;
  quantity: number;
  lineTotalCents: number;
  modifiers: readonly { name: string }[];
}

export interface DocumentLine {
  key: string;
  qty: string;
  name: string;
  details: string[];
  amountCents: number;
  muted: boolean;
}

const isShown = ({ type, status, quantity, parentOrderItemId }: SoldLine) =>
  status !== 'deleted' && !parentOrderItemId && type !== 'course' && !(type === 'cover' && quantity === 0);

/** What the document of an order lists: the dishes, and at the end all discounts as one. */
export function documentOrderLines(items: readonly SoldLine[]): DocumentLine[] {
  const shown = items.filter(isShown);
  const discounts = shown.filter(({ type }) => type === 'discount');
  const lines = shown
    .filter(({ type }) => type !== 'discount')
    .map(({ id, quantity, name, modifiers, note, lineTotalCents }) => ({
      key: id,
      qty: String(quantity),
      name,
      details: [...modifiers.map((modifier) => modifier.name), ...(note ? [note] : [])],
      amountCents: lineTotalCents,
      muted: false,
    }));
  if (discounts.length === 0) return lines;
  const amountCents = discounts.reduce((sum, { lineTotalCents }) => sum + lineTotalCents, 0);
  return [...lines, { key: 'discount', qty: '', name: 'Sconto', details: [], amountCents, muted: true }];
}

export const receiptCoversOrder = (receiptCents: number, orderCents: number) => receiptCents === orderCents;

/** A receipt for a part of an order stands above the lines of the whole order, and says so. */
export const linesCardTitle = ({
  covers,
  where,
  orderTotal,
}: {
  covers: boolean;
  where: string | null;
  orderTotal: string;
}): string => (covers ? 'Righe' : joined(' · ', 'Ordine collegato', where, orderTotal));
