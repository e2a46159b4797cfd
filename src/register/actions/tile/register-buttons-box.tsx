import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { registerButtonRows } from '../../../domain/register/layout/button-rows';
import type { RegisterButtonConfig } from '../../../domain/register/layout/buttons';
import { spacing } from '../../../ui/kit/theme';
import { isSubmitVariant, type SubmitVariant } from '../../kitchen-send/submit-slot';
import type { RegisterActionsFeed } from '../register-action';
import { useRegisterActions } from '../use-register-actions';
import { RegisterButtonTile } from './register-button-tile';

export interface RegisterButtonsBoxProps {
  buttons: readonly RegisterButtonConfig[];
  actions: RegisterActionsFeed;
  size: 'small' | 'large';
  arrangement: 'row' | 'grid';
  widthDp: number;
  style?: StyleProp<ViewStyle>;
  /** Draws the buttons that send or confirm. */
  renderSubmit?: (id: SubmitVariant, button: RegisterButtonConfig) => ReactNode;
}

/** The buttons that a business put together, in as many rows as they need. */
export function RegisterButtonsBox(props: RegisterButtonsBoxProps) {
  const { buttons, size, arrangement, widthDp, style, renderSubmit } = props;
  const actions = useRegisterActions(props.actions);
  const rows = registerButtonRows(
    buttons.filter(({ id }) => actions[id]),
    { arrangement, widthDp },
  );
  if (rows.length === 0) return null;
  const fills = size === 'large' && arrangement === 'grid';
  return (
    <View style={[styles.box, style]}>
      {rows.map((row) => (
        <View key={row[0]!.id} style={[styles.row, fills && styles.tall]}>
          {row.map((button) => (
            <View key={button.id} style={styles.cell}>
              {renderSubmit && isSubmitVariant(button.id) ? (
                renderSubmit(button.id, button)
              ) : (
                <RegisterButtonTile button={button} action={actions[button.id]!} look={size} style={styles.tile} />
              )}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
  tall: { flexGrow: 1 },
  cell: { flex: 1 },
  tile: { flexGrow: 1 },
});
