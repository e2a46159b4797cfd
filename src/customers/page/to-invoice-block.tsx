import { StyleSheet } from 'react-native';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { ordersTotalCents } from '../../documents/list/document-rows';
import { Row } from '../../ui/kit/layout/row';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { waitingOrders } from './customer-view';

/** What waits for a customer's next invoice. */
export function ToInvoiceBlock({ entry }: { entry: CustomerToInvoice }) {
  const { rows, more } = waitingOrders(entry);
  const { length: deliveryNotes } = entry.deliveryNotes;
  return (
    <DetailCard title="Da fatturare">
      <PosText variant="title" weight="bold" style={styles.figures}>
        {formatEuro(ordersTotalCents(entry))}
      </PosText>
      {rows.map(({ id, text, amount }) => (
        <Row key={id}>
          <PosText style={styles.text}>{text}</PosText>
          <PosText style={styles.figures}>{amount}</PosText>
        </Row>
      ))}
      {more !== null && <PosText tone="primary">{more}</PosText>}
      {deliveryNotes > 0 && (
        <PosText variant="caption" tone="muted">{`${deliveryNotes} DDT da fatturare dall’ufficio (web-admin)`}</PosText>
      )}
    </DetailCard>
  );
}

const styles = StyleSheet.create({
  text: { flex: 1 },
  figures: { fontVariant: ['tabular-nums'] },
});
