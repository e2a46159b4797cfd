import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useIsLow } from '../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { colors, spacing } from '../../ui/kit/theme';
import type { RegisterViewProps } from '../screen/register-view-props';
import { behind } from './behind';
import { CheckoutColumn } from './checkout-column';
import {
  InfoPiece,
  KeypadPiece,
  LinesPiece,
  MenuEditPiece,
  MenuPiece,
  RegisterGround,
  SubmitPiece,
  TotalPiece,
} from './pieces';
import { useHalves } from './halves';
import { Rail } from './rail';
import { RegisterTabs, type RegisterTab } from './register-tabs';

export interface LayoutNarrowProps extends RegisterViewProps {
  tab: string;
  onTabChange(tab: RegisterTab): void;
}

/** The till's own register for a hand: the order above, and under it either what is sold or the keypad. */
export function LayoutNarrow({ tab, onTabChange, ...view }: LayoutNarrowProps) {
  // Both halves stay once they were shown: the menu where the operator left it, and the keypad ready at once.
  const isKeypad = tab === 'keypad';
  const [hasKeypad, keepKeypad] = useState(isKeypad);
  if (isKeypad && !hasKeypad) keepKeypad(true);
  const halves = useHalves();
  // Under the keys the ways to be paid would be out of sight.
  const isLow = useIsLow();
  return (
    <RegisterGround view={view} style={halves.ground}>
      <View style={[styles.fill, styles.row]}>
        <View style={styles.fill}>
          <InfoPiece view={view} style={styles.info} />
          <View style={styles.fill}>
            <LinesPiece view={view} />
          </View>
          <TotalPiece view={view} style={styles.total} />
        </View>
        <View>
          <Rail actions={view.actions} share={halves.orderShare} />
          <SubmitPiece view={view} style={styles.submit} />
        </View>
      </View>
      <View style={halves.lower}>
        <View style={styles.tabs}>
          <RegisterTabs value={isKeypad ? 'keypad' : 'menu'} onChange={onTabChange} />
        </View>
        <View style={styles.fill}>
          <View {...behind(isKeypad)} style={[styles.fill, isKeypad && styles.covered]}>
            <MenuPiece view={view} columns={3} narrow />
          </View>
          {hasKeypad && (
            <ScrollView
              style={[styles.cover, !isKeypad && styles.away]}
              contentContainerStyle={[styles.keypad, isLow && styles.row]}
            >
              <View style={isLow ? styles.fill : styles.keys}>
                <KeypadPiece view={view} fill />
              </View>
              {view.canPay && (
                <View style={isLow && styles.payments}>
                  <CheckoutColumn actions={view.actions.base} wide={isLow} />
                </View>
              )}
            </ScrollView>
          )}
        </View>
      </View>
      <MenuEditPiece view={view} />
    </RegisterGround>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { flexDirection: 'row' },
  info: { margin: spacing.sm, marginBottom: 0 },
  total: { height: 48, margin: spacing.sm },
  submit: { margin: spacing.sm },
  tabs: { paddingHorizontal: spacing.sm },
  covered: { pointerEvents: 'none' },
  cover: { ...StyleSheet.absoluteFill, backgroundColor: colors.surface },
  away: { display: 'none' },
  keys: { flexGrow: 1 },
  payments: { width: 2 * MIN_TARGET_DP },
  keypad: { flexGrow: 1, padding: spacing.sm, gap: spacing.sm },
});
