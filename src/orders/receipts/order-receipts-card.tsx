import { StyleSheet } from 'react-native';
import { isPrintedHere } from '../../domain/documents/receipt-void';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { ReceiptLine } from './receipt-line';
import type { OrderReceipts } from './use-order-receipts';
import { VoidReceiptDialog } from './void-receipt-dialog';

/** What an order's guests paid, each with its receipt and the way to void it. */
export function OrderReceiptsCard({ receipts }: { receipts: OrderReceipts }) {
  const { rows, error, reload, online, permitted, stateOf, ask } = receipts;
  const shieldOf = useMovedRowsShield(rows?.map(({ paymentId }) => paymentId) ?? []);
  return (
    <>
      <DetailCard title="Scontrini">
        {rows === null && error === null && <PosText tone="muted">Carico gli scontrini…</PosText>}
        {error !== null && <PosText tone="danger">{error}</PosText>}
        {rows === null && error !== null && <PosButton label="Riprova" variant="outlined" onPress={reload} />}
        {permitted && !online && rows?.some(isPrintedHere) && (
          <Row center>
            <PosIcon name="wifi-off" tone="muted" />
            <PosText variant="caption" tone="muted" style={styles.noticeText}>
              Senza rete si vedono gli scontrini ma non si stornano.
            </PosText>
          </Row>
        )}
        {rows?.length === 0 && <PosText tone="muted">Nessun incasso su questo ordine.</PosText>}
        {rows?.map((row, index) => (
          <ReceiptLine
            key={row.paymentId}
            row={row}
            state={stateOf(row)}
            isLast={index === rows.length - 1}
            shield={shieldOf(row.paymentId)}
            onVoid={() => ask(row)}
          />
        ))}
      </DetailCard>
      <VoidReceiptDialog receipts={receipts} />
    </>
  );
}

const styles = StyleSheet.create({
  noticeText: { flex: 1 },
});
