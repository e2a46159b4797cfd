import { CASH_DRAWER_KICK } from '../../platform/cash-drawer-kick';
import { createEscPosEncoder, type EscPosEncoder } from '../escpos/encoder';
import type { CourtesyCopyPayload } from './copy-payload';
import type { CopyKind } from './copy-request';
import type { CopyItem, CopyLayout, TextStyle } from './layout/copy-layout';
import { giftCardSheet } from './layout/gift-card-sheet';
import { invoiceCopy } from './layout/invoice-copy';
import { preBill, receiptCopy } from './layout/receipt-copy';

const LAYOUTS: Record<CopyKind, (copy: CourtesyCopyPayload, lineWidth: number) => CopyLayout> = {
  receipt_copy: receiptCopy,
  invoice_copy: invoiceCopy,
  prebill: preBill,
  gift_card: giftCardSheet,
};

const LETTERS: Record<TextStyle, { width: number; height: number; bold: boolean }> = {
  heading: { width: 2, height: 2, bold: true },
  tall: { width: 1, height: 2, bold: true },
  bold: { width: 1, height: 1, bold: true },
  plain: { width: 1, height: 1, bold: false },
};

interface CopySheet {
  copy: CourtesyCopyPayload;
  lineWidth: number;
  /** Opens the drawer that hangs on the printer. */
  cashDrawer: boolean;
}

export function buildCopySheet({ copy, lineWidth, cashDrawer }: CopySheet): Uint8Array {
  const encoder = createEscPosEncoder({ lineWidth }).initialize();
  for (const item of LAYOUTS[copy.copyKind](copy, lineWidth)) printItem(encoder, item, lineWidth);
  encoder.align('left').cut();
  if (cashDrawer) encoder.raw(CASH_DRAWER_KICK);
  return encoder.bytes();
}

function printItem(encoder: EscPosEncoder, item: CopyItem, lineWidth: number): void {
  switch (item.kind) {
    case 'text': {
      const { width, height, bold } = LETTERS[item.style];
      encoder.align(item.align).size(width, height).bold(bold).line(item.text).bold(false).size();
      return;
    }
    case 'total':
      return printTotal(encoder, item, lineWidth);
    case 'qr':
      encoder.align('center').qrCode(item.value, item);
      return;
    case 'rule':
      encoder.align('left').rule();
      return;
    case 'notice':
      encoder.align('center').bold().invert().line(` ${item.text} `).invert(false).bold(false);
  }
}

/** The label is as big as the amount leaves room for. */
function printTotal(
  encoder: EscPosEncoder,
  { label, amount }: Extract<CopyItem, { kind: 'total' }>,
  lineWidth: number,
): void {
  const width = 2 * label.length + 1 + amount.length <= lineWidth ? 2 : 1;
  const gap = Math.max(1, lineWidth - width * label.length - amount.length);
  encoder
    .align('left')
    .bold()
    .size(width, 2)
    .text(label)
    .size(1, 2)
    .text(' '.repeat(gap) + amount);
  encoder.newline().bold(false).size();
}
