import { isRecord } from '../../../domain/json';
import { filledText } from '../../../domain/json-shape';

const KINDS = ['fiscal_close_z', 'fiscal_report_x', 'reprint_receipt', 'reroute_to_hub'] as const;

/** What the cloud asks of one till, hub or not. */
export interface TerminalCommand {
  commandId: string;
  kind: (typeof KINDS)[number];
  paymentIds?: string[];
  receiptKind?: 'sale' | 'void';
}

export type TerminalCommandAck = { commandId: string; ok: true } | { commandId: string; ok: false; error: string };

type ParsedTerminalCommand =
  | { ok: true; command: TerminalCommand }
  /** Without an id there is nobody to answer. */
  | { ok: false; commandId: string | null; error: string };

const isFilledText = (value: unknown): value is string => filledText(value) !== null;
const isKind = (value: unknown): value is TerminalCommand['kind'] => KINDS.some((kind) => kind === value);
const isReceiptKind = (value: unknown) => value === 'sale' || value === 'void';

export function parseTerminalCommand(message: unknown): ParsedTerminalCommand {
  if (!isRecord(message)) return { ok: false, commandId: null, error: 'comando illeggibile' };
  const { commandId, kind, paymentIds, receiptKind } = message;
  if (!isFilledText(commandId)) return { ok: false, commandId: null, error: 'comando senza commandId' };
  const refused = (error: string) => ({ ok: false, commandId, error }) as const;
  if (!isKind(kind)) return refused(`comando sconosciuto: ${String(kind)}`);
  const command: TerminalCommand = { commandId, kind };
  if (paymentIds !== undefined) {
    if (!Array.isArray(paymentIds) || !paymentIds.every(isFilledText)) return refused('paymentIds illeggibili');
    command.paymentIds = paymentIds;
  }
  if (receiptKind !== undefined) {
    if (!isReceiptKind(receiptKind)) return refused('receiptKind illeggibile');
    command.receiptKind = receiptKind;
  }
  return { ok: true, command };
}
