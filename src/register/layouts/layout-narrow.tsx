import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import type { RegisterViewProps } from '../screen/register-view-props';
import { CheckoutColumn } from './checkout-column';
import { KeypadPiece, LinesPiece, MenuPiece, RegisterGround, SubmitPiece, TotalPiece } from './pieces';
import { KeypadModes, LineActions } from './rail';
import { RegisterTabs, type RegisterTab } from './register-tabs';

export interface LayoutNarrowProps extends RegisterViewProps {
  tab: RegisterTab;
  onTabChange(tab: RegisterTab): void;
}

/** The till's own register for a hand: the order above, and under it either what is sold or the keypad. */
export function LayoutNarrow({ tab, onTabChange, ...view }: LayoutNarrowProps) {
  const isTyping = view.keypadMode !== null;
  // What was chosen in the rail is typed on the keypad.
  useEffect(() => {
    if (isTyping) onTabChange('keypad');
  }, [isTyping, onTabChange]);
  return (
    <RegisterGround view={view}>
      <View style={[styles.half, styles.row]}>
        <View style={styles.half}>
          <View style={styles.half}>
            <LinesPiece view={view} />
          </View>
          <TotalPiece view={view} style={styles.total} />
        </View>
        <View style={styles.rail}>
          <ScrollView contentContainerStyle={styles.tiles}>
            <LineActions actions={view.actions} />
            <KeypadModes actions={view.actions.base} />
          </ScrollView>
          <SubmitPiece view={view} style={styles.submit} />
        </View>
      </View>
      <View style={styles.tabs}>
        <RegisterTabs value={tab} onChange={onTabChange} />
      </View>
      <View style={styles.half}>
        {/* The menu stays where the operator left it. */}
        <View aria-hidden={tab === 'keypad'} style={[styles.half, tab === 'keypad' && styles.covered]}>
          <MenuPiece view={view} columns={3} />
        </View>
        {tab === 'keypad' && (
          <ScrollView style={styles.cover} contentContainerStyle={styles.keypad}>
            <KeypadPiece view={view} fill />
            {view.canPay && <CheckoutColumn actions={view.actions.base} wide={false} />}
          </ScrollView>
        )}
      </View>
    </RegisterGround>
  );
}

const styles = StyleSheet.create({
  half: { flex: 1 },
  row: { flexDirection: 'row' },
  total: { height: 48, margin: spacing.sm },
  rail: { width: 74, borderLeftWidth: stroke.thin, borderColor: colors.border },
  tiles: { flexGrow: 1, padding: spacing.sm, gap: spacing.sm },
  submit: { margin: spacing.sm },
  tabs: { paddingHorizontal: spacing.sm },
  covered: { pointerEvents: 'none' },
  cover: { ...StyleSheet.absoluteFill, backgroundColor: colors.surface },
  keypad: { flexGrow: 1, padding: spacing.sm, gap: spacing.sm },
});
