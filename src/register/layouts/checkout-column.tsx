import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { spacing } from '../../ui/kit/theme';
import type { RegisterActions } from '../actions/register-action';
import { RegisterButtonTile } from '../actions/tile/register-button-tile';

const BUTTONS = [{ id: 'card' }, { id: 'cash' }, { id: 'checkout' }] as const;

export interface CheckoutColumnProps {
  actions: RegisterActions;
  /** A column that fills its height, not a row. */
  wide: boolean;
}

/** The ways to be paid. */
export const CheckoutColumn = memo(function CheckoutColumn({ actions, wide }: CheckoutColumnProps) {
  return (
    <View style={wide ? styles.column : styles.row}>
      {BUTTONS.map((button) => {
        const action = actions[button.id];
        return (
          action && (
            <RegisterButtonTile key={button.id} button={button} action={action} look="small" style={styles.tile} />
          )
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  column: { flex: 1, gap: spacing.sm },
  row: { flexDirection: 'row', gap: spacing.sm },
  tile: { flex: 1 },
});
