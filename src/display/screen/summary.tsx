import { StyleSheet, View } from 'react-native';
import type { DisplayOrder } from '../../domain/guest-display/display-events';
import { colors, customerDisplaySize, fontSize } from '../../ui/kit/theme';
import { useCustomerDisplay } from '../state/use-customer-display';
import { LogoCircle } from './brand-logo';
import type { DisplayLayout } from './display-layout';
import { DisplayText } from './display-text';
import { LargeFrame } from './large-frame';
import { SideColumn } from './side-column';
import { TotalBlock } from './total-block';

interface SummaryProps {
  layout: DisplayLayout;
  order: DisplayOrder;
  dueCents: number;
}

/** What there is to pay, and what for where there is room for it. */
export function Summary({ layout, order, dueCents }: SummaryProps) {
  const { locationName } = useCustomerDisplay().brand;
  if (layout === 'large') {
    return (
      <LargeFrame lines={order.lines}>
        <LogoCircle diameter={customerDisplaySize.logoLarge} />
        <TotalBlock label="Da pagare" cents={dueCents} size="large" />
        <DisplayText size={fontSize.title} color="muted">
          {locationName}
        </DisplayText>
      </LargeFrame>
    );
  }
  return (
    <SideColumn>
      <TotalBlock label="Da pagare" cents={dueCents} />
      <View style={styles.bar} />
    </SideColumn>
  );
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: customerDisplaySize.dueBar,
    backgroundColor: colors.primary,
  },
});
