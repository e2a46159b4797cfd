import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { colors, customerDisplaySize, fontSize, radius, spacing } from '../../ui/kit/theme';
import type { CustomerDisplayState } from '../state/display-state';
import { useCustomerDisplay } from '../state/use-customer-display';
import { LogoCircle } from './brand-logo';
import { DisplayErrorBoundary } from './display-error-boundary';
import { displayLayout, type DisplayLayout } from './display-layout';
import { DisplayText } from './display-text';
import { SideColumn } from './side-column';
import { Summary } from './summary';
import { TotalBlock } from './total-block';

/** All that the guests' screen ever shows. */
export function CustomerDisplayScreen() {
  const { state } = useCustomerDisplay();
  const [width, setWidth] = useState(0);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={styles.screen}>
      {width > 0 && (
        <DisplayErrorBoundary key={state.kind}>
          <Body state={state} layout={displayLayout(width)} />
        </DisplayErrorBoundary>
      )}
    </View>
  );
}

function Body({ state, layout }: { state: CustomerDisplayState; layout: DisplayLayout }) {
  switch (state.kind) {
    case 'idle':
      return <Idle />;
    case 'due':
      return <Summary layout={layout} order={state.order} dueCents={state.dueCents} />;
    case 'paid':
      return <Paid totalCents={state.totalCents} />;
  }
}

function Idle() {
  const { locationName } = useCustomerDisplay().brand;
  return (
    <View style={styles.idle}>
      <LogoCircle diameter={customerDisplaySize.logoIdle} />
      {locationName !== '' && <DisplayText weight="bold">{locationName}</DisplayText>}
    </View>
  );
}

const Paid = ({ totalCents }: { totalCents: number }) => (
  <SideColumn>
    <TotalBlock label="Totale" cents={totalCents} />
    <View style={styles.badge}>
      <PosIcon name="check" size="title" tone="success" />
      <DisplayText size={fontSize.title} weight="bold" color="success">
        Pagato
      </DisplayText>
    </View>
  </SideColumn>
);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.surface },
  idle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.full,
    backgroundColor: colors.successSoft,
  },
});
