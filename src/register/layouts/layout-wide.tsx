import { StyleSheet, View } from 'react-native';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import type { RegisterViewProps } from '../screen/register-view-props';
import { CheckoutColumn } from './checkout-column';
import { KeypadPiece, LinesPiece, MenuPiece, RegisterGround, SubmitPiece, TotalPiece } from './pieces';
import { Rail, RAIL_WIDTH_DP } from './rail';

/** The till's own register for a counter: what is sold beside the order. */
export const LayoutWide = (view: RegisterViewProps) => (
  <RegisterGround view={view} style={styles.page}>
    <View style={styles.menu}>
      <MenuPiece view={view} columns={4} />
    </View>
    <View style={styles.order}>
      <View style={styles.top}>
        <View style={styles.fill}>
          <LinesPiece view={view} />
        </View>
        <View style={styles.rail}>
          <Rail actions={view.actions} />
        </View>
      </View>
      <View style={[styles.row, styles.footer]}>
        <TotalPiece view={view} style={styles.fill} />
        <SubmitPiece view={view} style={styles.side} />
      </View>
      <View style={styles.row}>
        <View style={styles.fill}>
          <KeypadPiece view={view} />
        </View>
        {view.canPay && (
          <View style={styles.side}>
            <CheckoutColumn actions={view.actions.base} wide />
          </View>
        )}
      </View>
    </View>
  </RegisterGround>
);

const styles = StyleSheet.create({
  page: { flexDirection: 'row' },
  menu: { flex: 3 },
  order: {
    flex: 2,
    borderLeftWidth: stroke.thin,
    borderColor: colors.border,
    paddingBottom: spacing.sm,
    gap: spacing.sm,
  },
  top: { flex: 1, flexDirection: 'row', minHeight: 3 * MIN_TARGET_DP },
  fill: { flex: 1 },
  rail: { width: RAIL_WIDTH_DP, borderLeftWidth: stroke.thin, borderColor: colors.border },
  row: { flexDirection: 'row', gap: spacing.sm, paddingHorizontal: spacing.sm },
  footer: { height: 56 },
  side: { width: 2 * MIN_TARGET_DP },
});
