import { StyleSheet, type ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { colors } from '../theme';

/** Darkens the control that is being touched. What stands beside `pressed` are the control's edges. */
export interface VeilProps extends ViewStyle {
  /** From 0 to 1, and changed on the thread that draws. */
  pressed: SharedValue<number>;
}

export const { veil } = StyleSheet.create({
  veil: { position: 'absolute', backgroundColor: colors.pressed, pointerEvents: 'none', opacity: 0 },
});
