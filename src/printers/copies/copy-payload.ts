import { isFlag, isNumber, isText, listOf, orAbsent, orNull, recordOf, type Shape } from '../../domain/json-shape';
import type { EmitterHeader } from '../../store/catalogue/records';
import {
  COPY_LABELS,
  type CopyCustomer,
  type CopyInvoiceLine,
  type CopyKind,
  type CopyLine,
  type CourtesyCopyRequest,
} from './copy-request';

/** A copy as it waits in the ledger, across restarts and updates of the app. */
export interface CourtesyCopyPayload extends Omit<CourtesyCopyRequest, 'kind' | 'subjectId'> {
  copyKey: string;
  copyKind: CopyKind;
}

/** A payment has one copy, and a gift card one sheet. A pre-bill is printed as often as somebody asks for it. */
export const courtesyCopyKey = (kind: CopyKind, subjectId: string, at: string): string =>
  kind === 'prebill' ? `prebill:${subjectId}:${at}` : `${kind}:${subjectId}`;

export function copyPayloadOf({ kind, subjectId, ...copy }: CourtesyCopyRequest): CourtesyCopyPayload {
  const isInvoice = kind === 'invoice_copy';
  return {
    copyKey: courtesyCopyKey(kind, subjectId, copy.at),
    copyKind: kind,
    locationName: copy.locationName,
    lines: copy.lines,
    totalCents: copy.totalCents,
    paidCents: copy.paidCents,
    invoicedLaterCents: copy.invoicedLaterCents,
    serverPaymentId: copy.serverPaymentId,
    cardAuthCode: copy.cardAuthCode ?? null,
    emitter: copy.emitter,
    locationEmail: copy.locationEmail ?? undefined,
    terminalName: copy.terminalName ?? undefined,
    vatCents: copy.vatCents ?? undefined,
    paymentMethod: copy.paymentMethod,
    invoiceLines: isInvoice ? (copy.invoiceLines ?? null) : undefined,
    customer: isInvoice ? (copy.customer ?? null) : undefined,
    deliveryNote: kind === 'prebill' ? copy.deliveryNote : undefined,
    giftCard: kind === 'gift_card' ? (copy.giftCard ?? null) : undefined,
    cashDrawer: copy.cashDrawer,
    at: copy.at,
  };
}

const optional = (shape: Shape): Shape => orAbsent(orNull(shape));

const isPayload = recordOf<CourtesyCopyPayload>({
  copyKey: isText,
  copyKind: (kind) => isText(kind) && Object.hasOwn(COPY_LABELS, kind as string),
  locationName: isText,
  lines: listOf(
    recordOf<CopyLine>({ description: isText, quantity: isNumber, grossCents: isNumber, vatRate: optional(isNumber) }),
  ),
  totalCents: isNumber,
  paidCents: optional(isNumber),
  invoicedLaterCents: optional(isNumber),
  serverPaymentId: optional(isText),
  cardAuthCode: optional(isText),
  emitter: optional(
    recordOf<EmitterHeader>({
      businessName: isText,
      vatNumber: isText,
      legalStreet: isText,
      legalHouseNumber: optional(isText),
      legalPostalCode: isText,
      legalCity: isText,
      legalProvince: optional(isText),
    }),
  ),
  locationEmail: optional(isText),
  terminalName: optional(isText),
  vatCents: optional(isNumber),
  paymentMethod: optional(isText),
  invoiceLines: optional(
    listOf(
      recordOf<CopyInvoiceLine>({
        description: isText,
        quantity: isNumber,
        vatRate: isNumber,
        grossCents: isNumber,
        taxableCents: isNumber,
        vatCents: isNumber,
      }),
    ),
  ),
  customer: optional(
    recordOf<CopyCustomer>({
      companyName: optional(isText),
      firstName: optional(isText),
      lastName: optional(isText),
      legalStreet: optional(isText),
      legalHouseNumber: optional(isText),
      legalPostalCode: optional(isText),
      legalCity: optional(isText),
      legalProvince: optional(isText),
      vatNumber: optional(isText),
      fiscalCode: optional(isText),
      sdiRecipientCode: optional(isText),
      pecEmail: optional(isText),
    }),
  ),
  deliveryNote: optional(isFlag),
  giftCard: optional(recordOf<{ code: string; expiresAt: string }>({ code: isText, expiresAt: isText })),
  cashDrawer: optional(isFlag),
  at: isText,
});

export const isCourtesyCopyPayload = (value: unknown): value is CourtesyCopyPayload => isPayload(value);
