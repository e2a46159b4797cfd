import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View, type ScrollViewProps } from 'react-native';
import { PosIcon } from '../text/pos-icon';
import { colors, radius, spacing } from '../theme';

/** Layouts hand out fractions of a dp, and a last hair's breadth is nothing to look for. */
const SLACK_DP = 4;

/** A scroller that shows whether there is more below: on a touch screen nothing else tells. */
export function CuedScroll({
  children,
  ...scroll
}: Omit<ScrollViewProps, 'onLayout' | 'onContentSizeChange' | 'onScroll'>) {
  const [hasMore, setMore] = useState(false);
  const place = useRef({ room: 0, content: 0, offset: 0 });
  const moved = (change: Partial<typeof place.current>) => {
    const { room, content, offset } = Object.assign(place.current, change);
    setMore(room > 0 && content - offset - room > SLACK_DP);
  };
  return (
    <View style={styles.fill}>
      <ScrollView
        {...scroll}
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => moved({ room: nativeEvent.layout.height })}
        onContentSizeChange={(_width, content) => moved({ content })}
        onScroll={({ nativeEvent }) => moved({ offset: nativeEvent.contentOffset.y })}
      >
        {children}
      </ScrollView>
      {hasMore && (
        <View style={styles.cue}>
          <PosIcon name="chevron-down" size="small" tone="onAccent" />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  cue: {
    position: 'absolute',
    // In the corner, where it hides no icon.
    right: spacing.xs,
    bottom: spacing.xs,
    padding: 2,
    borderRadius: radius.full,
    backgroundColor: colors.ink,
    pointerEvents: 'none',
  },
});
