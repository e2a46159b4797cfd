import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type ScrollViewProps, type StyleProp, type ViewStyle } from 'react-native';
import { PosIcon } from '../text/pos-icon';
import { colors, radius, spacing } from '../theme';

/** Layouts hand out fractions of a dp, and a last hair's breadth is nothing to look for. */
const SLACK_DP = 4;

type Heard = Pick<ScrollViewProps, 'onContentSizeChange' | 'onLayout' | 'onScroll' | 'scrollEventThrottle'>;

/** How much of its content a scroller shows, and how far down. */
export interface ScrollPlace {
  room: number;
  content: number;
  offset: number;
}

function hearScroller(place: ScrollPlace, tell: (hasMore: boolean) => void): Heard {
  const moved = (change: Partial<ScrollPlace>) => {
    const { room, content, offset } = Object.assign(place, change);
    tell(room > 0 && content - offset - room > SLACK_DP);
  };
  return {
    scrollEventThrottle: 16,
    onLayout: ({ nativeEvent }) => moved({ room: nativeEvent.layout.height }),
    onContentSizeChange: (_width, content) => moved({ content }),
    onScroll: ({ nativeEvent }) => moved({ offset: nativeEvent.contentOffset.y }),
  };
}

interface CuedProps {
  style?: StyleProp<ViewStyle>;
  /** Draws the scroller, which has to take what is heard; `place` follows it. */
  children: (heard: Heard, place: Readonly<ScrollPlace>) => ReactNode;
}

/** Around a scroller, to show whether there is more below: on a touch screen nothing else tells. */
export function Cued({ style, children }: CuedProps) {
  const [hasMore, setMore] = useState(false);
  const [place] = useState<ScrollPlace>({ room: 0, content: 0, offset: 0 });
  const [heard] = useState(() => hearScroller(place, setMore));
  return (
    <View style={style}>
      {children(heard, place)}
      {hasMore && (
        <View style={styles.cue}>
          <PosIcon name="chevron-down" size="small" tone="onAccent" />
        </View>
      )}
    </View>
  );
}

export const CuedScroll = (scroll: Omit<ScrollViewProps, keyof Heard>) => (
  <Cued style={styles.fill}>{(heard) => <ScrollView {...scroll} {...heard} />}</Cued>
);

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
