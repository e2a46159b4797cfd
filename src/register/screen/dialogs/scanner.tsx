import { useState } from 'react';
import { CARD_TITLE } from '../../../checkout/vouchers/card-texts';
import { ScanFlow } from '../../../checkout/vouchers/scan-flow';
import { joined } from '../../../domain/joined';
import { TILL_CHANNEL } from '../../../store/catalogue/kinds';
import { invoiceScanned } from '../gestures/checkout';
import type { RegisterPage } from '../register-page';

export interface ScannerProps {
  page: RegisterPage;
  visible: boolean;
}

/** The camera of the register. It's there from the first time that somebody wants it. */
export function Scanner({ page, visible }: ScannerProps) {
  const [wasOpened, keep] = useState(visible);
  if (visible && !wasOpened) keep(true);
  if (!wasOpened) return null;
  return (
    <ScanFlow
      order={() => ({
        visit: page.state.visit,
        orderId: page.state.hasOrder ? page.orderId : '',
        channel: page.state.snapshot.order?.channel ?? TILL_CHANNEL,
        offReason: page.writeReason,
      })}
      visible={visible}
      onDismiss={() => {
        // An answer may come when the operator has something else open.
        if (page.state.dialog?.kind === 'scan') page.closeDialog();
      }}
      onReopenScan={page.scan}
      onQueued={page.changed}
      onOrderChanged={page.changed}
      onNotice={page.explain}
      onDeliveryCustomer={(customerId, notice) => bringTo(page, customerId, notice)}
      onInvoiceCustomer={(customerId) => invoiceScanned(page, customerId)}
    />
  );
}

function bringTo(page: RegisterPage, customerId: string, notice: string | null): void {
  const { dialog, checkout } = page.state;
  // Whoever has gone on to something else meanwhile isn't taken away from it.
  const isFree = dialog === null && checkout === null;
  if (isFree && page.showFulfillment(customerId, notice)) return page.closeExplanation();
  const next = 'La tessera è letta: scegli il cliente e l’indirizzo dal riquadro dell’ordine.';
  page.explain(CARD_TITLE, joined(' ', notice, next));
}
