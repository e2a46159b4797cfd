import { useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import type { PosTextTone } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { useIsShown } from '../../ui/use-is-shown';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';
import { InvoicingQrScanner } from '../scanner/invoicing-qr-scanner';
import { LEGACY_PRESENCE_PERMISSION } from '../scanner/legacy-presence';
import type { CustomerFieldProps } from './customer-field-props';
import { customerOfCard, customerOfInvoicingData, type ScannedCustomer } from './scanned-customer';

export interface FieldNotice {
  tone: Extract<PosTextTone, 'muted' | 'danger' | 'success'>;
  text: string;
}

export interface ScanButtonProps extends Pick<CustomerFieldProps, 'forInvoice'> {
  onNotice(notice: FieldNotice | null): void;
  onScanned(customer: Exclude<ScannedCustomer, { kind: 'problem' }>): void;
}

/** Finds the customer by their card, or by the code with a company's data. */
export function ScanButton({ onNotice, onScanned, forInvoice }: ScanButtonProps) {
  const { db, locationId } = useTill();
  const place = { db, locationId, forInvoice };
  const [isScanning, setScanning] = useState(false);
  const [, readOne] = useOneAtATime();
  const isShown = useIsShown();
  const close = () => setScanning(false);
  const take = (found: ScannedCustomer) => {
    if (found.kind === 'problem') return onNotice({ tone: 'danger', text: found.text });
    onNotice(null);
    onScanned(found);
  };
  const readCard = async (token: string) => {
    onNotice({ tone: 'muted', text: 'Sto leggendo la tessera…' });
    const found = await customerOfCard(graphqlExecutor, place, token);
    // The operator may have chosen somebody by hand before the answer comes.
    if (isShown.current) take(found);
  };
  const confirmPresence = (text: string) => {
    close();
    onNotice({ tone: 'success', text });
  };
  const redeems = useStored((stored) => hasPermission(stored, locationId, LEGACY_PRESENCE_PERMISSION), [locationId]);
  return (
    <>
      <PosButton
        icon="scan-qr-code"
        label="Scansiona il QR del cliente"
        variant="outlined"
        color="neutral"
        onPress={() => {
          onNotice(null);
          setScanning(true);
        }}
      />
      <InvoicingQrScanner
        visible={isScanning}
        hint="Inquadra il QR dei dati di fatturazione o la tessera del cliente."
        onDismiss={close}
        onAccountQr={(token) => {
          close();
          void readOne(() => readCard(token));
        }}
        onData={(data) => {
          close();
          take(customerOfInvoicingData(place, data));
        }}
        legacyPresence={redeems ? { locationId, onConfirmed: confirmPresence } : undefined}
      />
    </>
  );
}
