import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { STEP_BADGE_DP } from '../sizes';
import { radius } from '../theme';

/** The number of a step or a stop, in a circle. */
export const StepBadge = ({ color, children }: { color: string; children: ReactNode }) => (
  <View style={[styles.badge, { backgroundColor: color }]}>{children}</View>
);

const styles = StyleSheet.create({
  badge: {
    width: STEP_BADGE_DP,
    height: STEP_BADGE_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
  },
});
