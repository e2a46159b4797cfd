import { startTransition, useLayoutEffect, useReducer, useRef, type ReactNode, type RefObject } from 'react';
import { ScrollView, StyleSheet, View, type ScrollViewInstance } from 'react-native';
import { hasOwnQueuedCommands } from '../../../sync/outbox/queue/outbox-queries';
import { useTill } from '../../../ui/navigation/till';
import type { RowPlaces } from './row-places';

interface LineScrollProps {
  orderId: string;
  view: RefObject<ScrollViewInstance | null>;
  ids: readonly string[];
  places: RowPlaces;
  /** The row that is being dragged: while it moves, no finger scrolls the list. */
  held: string | null;
  renderRow(index: number): ReactNode;
  foot: ReactNode;
}

/** Less than this part of what is in sight below it, and the end of the list stays in sight whatever grows. */
const NEAR_END = 0.2;
/** The first child only keeps the room of the rows that aren't drawn. */
const KEEP_ROWS_IN_PLACE = { minIndexForVisible: 1 };

/**
 * Draws the rows in sight. It opens at its end, where the next line mostly comes, and goes to each line that is added here.
 * For a colleague's it stays where it is: another row would come under the finger.
 */
export function LineScroll({ orderId, view, ids, places, held, renderRow, foot }: LineScrollProps) {
  const { db } = useTill();
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const shown = useRef<readonly string[]>([]);
  const isNearEnd = useRef(true);
  const hasOwnLine = useRef(false);
  const { first, end, above, below } = places.windowOf(ids, held);

  const redrawIfMoved = () => {
    const now = places.windowOf(ids, held);
    if (now.first !== first || now.end !== end) startTransition(redraw);
  };

  useLayoutEffect(() => {
    if (ids.some((id) => shown.current.includes(id))) {
      // What colleagues change only comes in while nothing about the order is on its way to the cloud.
      if (ids.length > shown.current.length) hasOwnLine.current ||= hasOwnQueuedCommands(db, orderId);
      return;
    }
    shown.current = ids;
    isNearEnd.current = true;
    places.forgetHeights();
    // An order without lines has nowhere to go, and asking costs a layout of the whole page.
    if (ids.length > 0) view.current?.scrollToEnd({ animated: false });
  }, [db, orderId, ids, view, places]);

  return (
    <ScrollView
      ref={view}
      style={styles.fill}
      keyboardShouldPersistTaps="handled"
      maintainVisibleContentPosition={KEEP_ROWS_IN_PLACE}
      scrollEnabled={held === null}
      scrollEventThrottle={1}
      onLayout={({ nativeEvent }) => {
        places.inSight(nativeEvent.layout.height);
        redrawIfMoved();
      }}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
        const left = contentSize.height - contentOffset.y - layoutMeasurement.height;
        isNearEnd.current = left <= NEAR_END * layoutMeasurement.height;
        places.inSight(layoutMeasurement.height, contentOffset.y);
        redrawIfMoved();
      }}
      onContentSizeChange={() => {
        const added = ids.findLastIndex((id) => !shown.current.includes(id));
        const isLonger = ids.length > shown.current.length;
        shown.current = ids;
        if (isLonger && !hasOwnLine.current) return;
        hasOwnLine.current = false;
        // With the line above it, for one that went into an earlier course. No list scrolls past its end.
        if (isLonger) view.current?.scrollTo({ y: places.of(ids)[added - 1]?.top ?? 0, animated: true });
        else if (isNearEnd.current) view.current?.scrollToEnd({ animated: false });
      }}
    >
      <View collapsable={false} style={{ height: above }} />
      {ids.slice(first, end).map((_id, place) => renderRow(first + place))}
      <View style={{ height: below }} />
      {foot}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
