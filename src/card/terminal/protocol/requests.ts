import { asciiBytes, toAscii } from './ascii';
import { CardProtocolError } from './card-protocol-error';

/** Eight digits hold no more. */
export const MAX_CARD_AMOUNT_CENTS = 99_999_999;
const PRINT_TEXT_LENGTH = 128;

interface Sender {
  terminalId: string;
  cashRegisterId: string;
}

const isId = (id: string) => /^\d{1,8}$/.test(id);
const eightDigits = (id: string | number) => String(id).padStart(8, '0');

function headOf({ terminalId, cashRegisterId }: Sender, code: 'G' | 'P'): string {
  if (!isId(terminalId)) throw new CardProtocolError('terminal_id_invalid');
  if (!isId(cashRegisterId)) throw new CardProtocolError('cash_register_id_invalid');
  return `${eightDigits(terminalId)}0${code}${eightDigits(cashRegisterId)}0`;
}

/** `printText` stands on the terminal's own receipt. */
export function buildPaymentPayload(request: Sender & { amountCents: number; printText: string }): Uint8Array {
  const { amountCents } = request;
  const head = headOf(request, 'P');
  if (!Number.isSafeInteger(amountCents) || amountCents < 1 || amountCents > MAX_CARD_AMOUNT_CENTS)
    throw new CardProtocolError('amount_out_of_range');
  const text = toAscii(request.printText).slice(0, PRINT_TEXT_LENGTH).padEnd(PRINT_TEXT_LENGTH);
  return asciiBytes(`${head}0000${eightDigits(amountCents)}${text}000000000`);
}

/** Asks for the result of the terminal's last transaction, whoever began it. */
export const buildLastResultPayload = (sender: Sender): Uint8Array => asciiBytes(`${headOf(sender, 'G')}000`);

export function buildStatusPayload(terminalId = '0'): Uint8Array {
  if (!isId(terminalId)) throw new CardProtocolError('terminal_id_invalid');
  return asciiBytes(`${eightDigits(terminalId)}0s`);
}
