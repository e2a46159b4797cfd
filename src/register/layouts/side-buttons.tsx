import { useState, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { CuedScroll } from '../../ui/kit/surfaces/cued-scroll';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { SIDE_BUTTON_DP, sideColumns, sideWidth } from './side-columns';

interface SideButtonsProps {
  /** How many of them there are. */
  count: number;
  /** The part of the window's width that the order has, with its buttons. */
  share: number;
  children: ReactNode;
}

/** Stand beside the order. What has no room there is a swipe away. */
export function SideButtons({ count, share, children }: SideButtonsProps) {
  const [heightDp, setHeight] = useState(0);
  const widthDp = useWindowDimensions().width * share;
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.side, { width: sideWidth(sideColumns({ buttons: count, heightDp, widthDp })) }]}
    >
      <CuedScroll contentContainerStyle={styles.buttons}>{children}</CuedScroll>
    </View>
  );
}

export const sideButton = StyleSheet.create({ tile: { width: SIDE_BUTTON_DP } }).tile;

const styles = StyleSheet.create({
  side: { flex: 1, borderLeftWidth: stroke.thin, borderColor: colors.border },
  buttons: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    // Every row of them gets the same share of the height.
    alignContent: 'stretch',
    padding: spacing.sm,
    gap: spacing.xs,
  },
});
