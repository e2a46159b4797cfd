import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { customerDisplaySize, fontSize } from '../../ui/kit/theme';
import { DisplayText } from './display-text';
import { OneLine } from './one-line';

const SIZES = {
  normal: { label: fontSize.customerLine - 2, amount: fontSize.customerTotal },
  large: { label: fontSize.customerLine + 3, amount: fontSize.customerTotalLarge },
};

interface TotalBlockProps {
  label: string;
  cents: number;
  size?: keyof typeof SIZES;
}

export function TotalBlock({ label, cents, size = 'normal' }: TotalBlockProps) {
  const { label: labelSize, amount } = SIZES[size];
  return (
    <View style={styles.block}>
      <DisplayText size={labelSize} color="muted" style={styles.label}>
        {label}
      </DisplayText>
      <OneLine size={amount} weight="heavy">
        {formatCents(cents)}
      </OneLine>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { alignSelf: 'stretch', alignItems: 'center' },
  label: { textTransform: 'uppercase', letterSpacing: customerDisplaySize.labelTracking },
});
