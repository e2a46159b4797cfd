import { StyleSheet, View } from 'react-native';
import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { ordersTotalCents } from '../../documents/list/document-rows';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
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
        <View key={id} style={styles.row}>
          <PosText style={styles.text}>{text}</PosText>
          <PosText style={styles.figures}>{amount}</PosText>
        </View>
      ))}
      {more !== null && <PosText tone="primary">{more}</PosText>}
      {deliveryNotes > 0 && (
        <PosText variant="caption" tone="muted">{`${deliveryNotes} DDT da fatturare dall’ufficio (web-admin)`}</PosText>
      )}
    </DetailCard>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.sm },
  text: { flex: 1 },
  figures: { fontVariant: ['tabular-nums'] },
});
