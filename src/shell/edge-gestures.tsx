import { useRef, type ReactNode } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import { useFrontRoute } from '../ui/navigation/front-route';
import { goBackFromContainer } from '../ui/navigation/pos-navigation-ref';
import { openMenu } from '../ui/navigation/side-drawer';

/** Where a swipe back may start. */
const EDGE_WIDTH_DP = 32;
/** What tells a swipe from a scroll. */
const EDGE_SLOP_DP = 24;
/** How far the finger has gone when it lifts. */
const COMMIT_DP = 80;

/** What a swipe from the left edge does. */
const SWIPES = {
  secondary: goBackFromContainer,
  // On a tablet the side drawer follows the finger by itself; in a browser it doesn't.
  primary: Platform.OS === 'web' ? openMenu : null,
};

export function EdgeGestures({ children }: { children: ReactNode }) {
  const swipe = SWIPES[useFrontRoute().kind];
  const startX = useRef(0);
  const pan = usePanGesture({
    enabled: swipe !== null,
    runOnJS: true,
    hitSlop: { left: 0, width: EDGE_WIDTH_DP },
    activeOffsetX: EDGE_SLOP_DP,
    failOffsetY: [-EDGE_SLOP_DP, EDGE_SLOP_DP],
    onBegin: ({ absoluteX }) => {
      startX.current = absoluteX;
    },
    onDeactivate: ({ absoluteX, canceled }) => {
      if (!canceled && absoluteX - startX.current >= COMMIT_DP) swipe?.();
    },
  });
  return (
    <GestureDetector gesture={pan}>
      <View style={styles.fill}>{children}</View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
