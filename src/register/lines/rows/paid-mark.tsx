import { StyleSheet } from 'react-native';
import type { ItemPaymentMark } from '../../../domain/payments/past-payments';
import { paymentMarkLabel } from '../../../orders/payment-texts';
import { Row } from '../../../ui/kit/layout/row';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors } from '../../../ui/kit/theme';

/** How much of a line is paid: a dot for each piece, and a check once nothing is missing. */
export function PaidMark({ mark }: { mark: ItemPaymentMark }) {
  const label = paymentMarkLabel(mark);
  if (label === null) return null;
  return (
    <Row gap="xs" center>
      {mark.complete ? (
        <PosIcon name="check" tone="success" size="caption" />
      ) : (
        <PosText variant="caption" tone="success" numberOfLines={1} ellipsizeMode="clip" style={styles.dots}>
          {'●'.repeat(mark.paidQuantity)}
          <PosText variant="caption" style={styles.unpaid}>
            {'●'.repeat(mark.quantity - mark.paidQuantity)}
          </PosText>
        </PosText>
      )}
      <PosText variant="caption" tone={mark.complete ? 'success' : 'muted'}>
        {label}
      </PosText>
    </Row>
  );
}

const styles = StyleSheet.create({
  dots: { flexShrink: 1 },
  unpaid: { color: colors.border },
});
