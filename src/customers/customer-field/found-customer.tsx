import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { customerLabel } from '../../store/customers/customer-label';
import type { CustomerRecord } from '../../store/customers/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useIsPhone } from '../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../ui/kit/theme';
import { foundDetail, pickBlockText, splitAtMatch } from './customer-texts';

export interface FoundCustomerProps {
  customer: CustomerRecord;
  query: string;
  forInvoice: boolean;
  /** Keeps taps off somebody who has just come there. */
  shield: ViewStyle | undefined;
  onPick(customerId: string): void;
  onEdit?(customer: CustomerRecord): void;
}

export const FoundCustomer = memo(function FoundCustomer({
  customer,
  query,
  forInvoice,
  shield,
  onPick,
  onEdit,
}: FoundCustomerProps) {
  const label = customerLabel(customer, customer.id);
  const block = forInvoice ? pickBlockText(customer) : null;
  const [before, match, after] = splitAtMatch(label, query);
  const isPhone = useIsPhone();
  const isRefused = forInvoice && customer.refusedRule !== null;
  return (
    <View style={[styles.row, isPhone && styles.whole, shield]}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={label}
        disabled={block !== null}
        onPress={() => onPick(customer.id)}
        style={styles.press}
      >
        <PosText numberOfLines={1} tone={block === null ? 'default' : 'muted'}>
          {before}
          <PosText weight="bold" tone="primary">
            {match}
          </PosText>
          {after}
        </PosText>
        <PosText variant="caption" numberOfLines={1} tone={block === null ? 'muted' : 'danger'}>
          {block ?? foundDetail(customer)}
        </PosText>
      </PosPressable>
      {onEdit &&
        !isRefused &&
        (block === null ? (
          <PosIconButton icon="pen-line" label={`Modifica ${label}`} onPress={() => onEdit(customer)} />
        ) : (
          <PosButton label="Completa" variant="text" onPress={() => onEdit(customer)} />
        ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    width: '49%',
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  whole: { width: '100%' },
  press: { flex: 1, minHeight: MIN_TARGET_DP, justifyContent: 'center', padding: spacing.sm },
});
