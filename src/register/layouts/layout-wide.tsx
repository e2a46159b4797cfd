import { StyleSheet, View } from 'react-native';
import { useMenuEdit } from '../../menu/edit/mode/menu-edit-session';
import { SecondDrawing } from '../../ui/kit/second-drawing';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { colors, spacing, stroke } from '../../ui/kit/theme';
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
import { Rail } from './rail';

/** The parts of the width that the two have. */
const MENU = 3;
const ORDER = 2;

/** The till's own register for a counter: what is sold beside the order. */
export function LayoutWide(view: RegisterViewProps) {
  const { editing } = useMenuEdit(view.menuEdit);
  return (
    <RegisterGround view={view} style={styles.page}>
      <View style={styles.menu}>
        <MenuPiece view={view} columns={4} />
      </View>
      <View style={styles.order}>
        <View {...behind(editing)} style={styles.column}>
          <InfoPiece view={view} style={styles.info} />
          <View style={styles.top}>
            <View style={styles.fill}>
              <LinesPiece view={view} />
            </View>
            <View>
              <Rail actions={view.actions} share={ORDER / (MENU + ORDER)} />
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
                <SecondDrawing>
                  <CheckoutColumn actions={view.actions.base} wide />
                </SecondDrawing>
              </View>
            )}
          </View>
        </View>
        <MenuEditPiece view={view} style={styles.editing} />
      </View>
    </RegisterGround>
  );
}

const styles = StyleSheet.create({
  page: { flexDirection: 'row' },
  menu: { flex: MENU },
  order: { flex: ORDER, borderLeftWidth: stroke.thin, borderColor: colors.border },
  column: { flex: 1, paddingBottom: spacing.sm, gap: spacing.sm },
  info: { margin: spacing.sm, marginBottom: 0 },
  top: { flex: 1, flexDirection: 'row', minHeight: 3 * MIN_TARGET_DP },
  fill: { flex: 1 },
  row: { flexDirection: 'row', gap: spacing.sm, paddingHorizontal: spacing.sm },
  footer: { height: 56 },
  side: { width: 2 * MIN_TARGET_DP },
  editing: { ...StyleSheet.absoluteFill, padding: spacing.sm, backgroundColor: colors.canvas },
});
