import { useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { currentRequestTerminalId } from '../../api/request-identity';
import type { SalesChannel } from '../../api/schema-enums';
import { CustomerForm } from '../../customers/form/customer-form';
import { InvoicingQrScanner } from '../../customers/scanner/invoicing-qr-scanner';
import type { InvoicingQrData } from '../../domain/fiscal-identity/invoicing-qr';
import { log } from '../../platform/log';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import { checkoutPickBlockOf } from '../../store/customers/invoice-block';
import type { CustomerRecord } from '../../store/customers/records';
import { findCustomerByTaxId } from '../../store/customers/search/find-by-tax-id';
import { hasPermission } from '../../store/permissions/active-permissions';
import { useTill } from '../../ui/navigation/till';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { readCardOntoOrder } from './card-onto-order';
import { CARD_TITLE, cardOffReason } from './card-texts';
import { redeemMealVoucher, type MealVoucherOutcome } from './meal-voucher';
import { MealVoucherDialogs } from './meal-voucher-dialogs';

/** The order in front of the scanner. */
export interface ScannedOrder {
  /** Another one whenever another order comes to the front. */
  visit: number;
  /** Empty while nobody has begun one. */
  orderId: string;
  channel: SalesChannel;
  /** Why it can't be changed. */
  offReason?: string;
}

export interface ScanFlowProps {
  /** As it is at that instant: it may change while the camera looks. */
  order(): ScannedOrder;
  visible: boolean;
  onDismiss(): void;
  onReopenScan(): void;
  /** Commands are waiting to leave. */
  onQueued(): void;
  onOrderChanged(): void;
  onNotice(title: string, body: string): void;
  /** The card of somebody whom the order is brought to. */
  onDeliveryCustomer(customerId: string, notice: string | null): void;
  onInvoiceCustomer(customerId: string): void;
}

interface FormRequest {
  customer: CustomerRecord | null;
  qr: InvoicingQrData;
}

const REDEEM = 'voucher.redeem';

/** The register's one scanner: whatever the camera reads leads where it belongs. */
export function ScanFlow(props: ScanFlowProps) {
  const { db, locationId } = useTill();
  const { order, visible, onDismiss, onNotice } = props;
  const [form, setForm] = useState<FormRequest | null>(null);
  const [voucher, setVoucher] = useState<MealVoucherOutcome | null>(null);
  const [, readOneCard] = useOneAtATime();

  const readInvoicingData = (qr: InvoicingQrData) => {
    onDismiss();
    const customer = findCustomerByTaxId(db, locationId, qr);
    const isRefused = customer !== null && checkoutPickBlockOf(customer) === 'refused';
    log.info('cassa: QR fattura letto', isRefused ? 'refused' : 'form');
    if (!isRefused) return setForm({ customer, qr });
    const name = customerLabel(customer, 'Questo cliente');
    onNotice(
      'Cliente da controllare',
      `${name} aspetta un controllo, il gestionale non l’ha accettato: non si può fatturare da qui.`,
    );
  };

  const readCard = async (token: string) => {
    const { visit, orderId, channel, offReason: orderOffReason } = order();
    const canWriteCustomer = hasPermission(db, locationId, 'customer.write');
    const offReason = cardOffReason({ canWriteCustomer, orderOffReason, orderId });
    if (offReason !== null) return onNotice(CARD_TITLE, offReason);
    onNotice(CARD_TITLE, 'Sto leggendo la tessera…');
    const result = await readCardOntoOrder(graphqlExecutor, db, { locationId, orderId, channel, token });
    // What it says is about an order that nobody looks at any longer.
    if (order().visit !== visit) return;
    if (result.kind === 'pickDelivery') return props.onDeliveryCustomer(result.customerId, result.notice);
    props.onOrderChanged();
    onNotice(CARD_TITLE, result.text);
  };

  const showVoucher = (outcome: MealVoucherOutcome) => {
    onDismiss();
    setVoucher(outcome);
  };
  const confirmPresence = (text: string) => {
    onDismiss();
    onNotice('Presenza', text);
  };
  const vouchers = {
    mealVoucher: {
      redeem: (code: string) =>
        redeemMealVoucher(graphqlExecutor, { locationId, code, terminalId: currentRequestTerminalId() }),
      onValid: showVoucher,
      onRefused: showVoucher,
    },
    legacyPresence: { locationId, onConfirmed: confirmPresence },
  };

  return (
    <>
      <InvoicingQrScanner
        visible={visible}
        hint="Inquadra il QR dei dati di fatturazione, la tessera del cliente o un buono pasto."
        onDismiss={onDismiss}
        onAccountQr={(token) => {
          onDismiss();
          void readOneCard(() => readCard(token));
        }}
        onData={readInvoicingData}
        {...(hasPermission(db, locationId, REDEEM) && vouchers)}
      />
      <MealVoucherDialogs outcome={voucher} onRead={() => setVoucher(null)} onScanAgain={props.onReopenScan} />
      <CustomerForm
        visible={form !== null}
        customer={form?.customer ?? null}
        seed={form && { qr: form.qr }}
        saveLabel="Salva e scegli"
        onDismiss={() => setForm(null)}
        onQueued={props.onQueued}
        onSaved={(customerId) => {
          setForm(null);
          const saved = readCustomer(db, locationId, customerId);
          if (saved && checkoutPickBlockOf(saved) === null) props.onInvoiceCustomer(customerId);
        }}
      />
    </>
  );
}
