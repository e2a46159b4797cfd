import { parseInvoicingQr, type InvoicingQrData } from '../../domain/fiscal-identity/invoicing-qr';
import { log } from '../../platform/log';
import type { FormNotice } from '../company-data/company-data';
import { createInvoicingQrReader, NOT_INVOICING_QR_MESSAGE } from '../company-data/invoicing-qr-reader';
import { classifyScannedQr } from './classify-scanned-qr';
import { legacyPresenceAction, redeemLegacyPresence } from './legacy-presence';
import { createPresenceGate } from './presence-gate';

/** What `redeem` answers; it never fails. */
interface VoucherOutcome {
  kind: string;
}

export interface MealVoucherMode<Outcome extends VoucherOutcome = VoucherOutcome> {
  redeem(code: string): Promise<Outcome>;
  onValid(outcome: Outcome): void;
  onRefused(outcome: Outcome): void;
}

/** What the place that opened the scanner takes. */
export interface WantedCodes {
  onData(data: InvoicingQrData): void;
  /** Takes whatever comes first, as it was read, and nothing else is tried. */
  onCode?(text: string): void;
  /** Takes the token of a customer's card. */
  onAccountQr?(token: string): void;
  mealVoucher?: MealVoucherMode;
  /** Vouchers of the older kind, good once a day. */
  legacyPresence?: { locationId: string; onConfirmed(message: string): void };
}

const CHECKING: FormNotice = { tone: 'muted', text: 'Sto verificando il buono…' };
const danger = (text: string): FormNotice => ({ tone: 'danger', text });

/** Sorts the codes that one opening of the scanner sees. The camera tells of the same one with every frame. */
export function createCodeHandler(first: WantedCodes, show: (notice: FormNotice) => void) {
  let wanted = first;
  const gate = createPresenceGate();
  const invoicing = createInvoicingQrReader();
  let handedOver = false;
  const handOver = (text: string, take: (text: string) => void) => {
    if (handedOver) return;
    handedOver = true;
    take(text);
  };

  async function redeem(code: string, { redeem: ask, onValid, onRefused }: MealVoucherMode): Promise<void> {
    if (!gate.tryStart(code)) return;
    show(CHECKING);
    const outcome = await ask(code);
    gate.finish();
    (outcome.kind === 'valid' ? onValid : onRefused)(outcome);
  }

  async function checkPresence(
    code: string,
    { locationId, onConfirmed }: NonNullable<WantedCodes['legacyPresence']>,
  ): Promise<void> {
    if (!gate.tryStart(code)) return;
    show(CHECKING);
    const status = await redeemLegacyPresence(locationId, code);
    gate.finish();
    log.info('buoni: QR verificato', status);
    const { kind, message } = legacyPresenceAction(status);
    if (kind === 'confirmed') onConfirmed(message);
    else show(danger(message));
  }

  function readInvoicing(text: string, onData: WantedCodes['onData']): void {
    const reading = invoicing.read(text);
    if (reading.kind === 'data') onData(reading.data);
    if (reading.kind === 'not_invoicing_qr') show(danger(NOT_INVOICING_QR_MESSAGE));
  }

  async function handle(text: string): Promise<void> {
    const { onData, onCode, onAccountQr, mealVoucher, legacyPresence } = wanted;
    if (text === '') return;
    if (onCode) return handOver(text, onCode);
    const kind = classifyScannedQr(text);
    if (onAccountQr && kind === 'account') return handOver(text.trim(), onAccountQr);
    if (mealVoucher && kind === 'voucher') return redeem(text, mealVoucher);
    if (!legacyPresence || parseInvoicingQr(text) !== null) return readInvoicing(text, onData);
    return checkPresence(text, legacyPresence);
  }

  /** `serve` takes what the owner wants by now. */
  return { handle, serve: (latest: WantedCodes) => void (wanted = latest) };
}
