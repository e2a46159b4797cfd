import {
  memo,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  type ReactElement,
} from 'react';
import {
  RefreshControl,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type ScrollViewInstance,
  type ViewStyle,
} from 'react-native';
import { useReadAgainShield } from '../../kit/double-tap-shield';
import { LIST_LEAD_DP } from '../../kit/sizes';
import { colors, shape, spacing } from '../../kit/theme';
import { useListRowHeight } from './list-row-height';
import { rowAt, rowTops } from './row-tops';
import { useRowViews } from './row-views';

export interface RowListProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  /** Answers a `ListRow`. It is asked again only when the item or `extraData` changes. */
  renderRow: (item: Item, index: number) => ReactElement;
  /** For rows that aren't all as high as a `ListRow`. The function stays the same while the heights do. */
  heightOf?: (item: Item) => number;
  /** Whatever the rows depend on besides their item. */
  extraData?: unknown;
  /** What was asked for, such as a search: the answer to another question is read from its top. */
  question?: string;
  foot?: ReactElement;
  onEndReached?: () => void;
  refreshing?: boolean;
  /** Lets the operator pull the list down to have it read again. */
  onRefresh?: () => void;
}

/** Drawn beyond the screen, on the side where the thumb is heading. */
const ROWS_AHEAD = 12;

/** Rows whose height is known beforehand, of which only those near the window exist. */
export function RowList<Item>({
  data,
  keyExtractor,
  renderRow,
  heightOf,
  extraData,
  question,
  foot,
  onEndReached,
  refreshing = false,
  onRefresh,
}: RowListProps<Item>) {
  const rowHeight = useListRowHeight();
  const tops = useMemo(() => rowTops(data, heightOf ?? (() => rowHeight)), [data, heightOf, rowHeight]);
  const windowHeight = useWindowDimensions().height;
  const [{ offset, down }, setPlace] = useState({ offset: 0, down: true });

  // A page opens with what it shows, and draws the rest right after.
  const ahead = useDeferredValue(ROWS_AHEAD, 0);
  const [before, after] = down ? [1, ahead] : [ahead, 2];
  const first = Math.max(0, rowAt(tops, Math.min(offset, tops.at(-1)! - windowHeight)) - before);
  const end = Math.min(data.length, rowAt(tops, offset + windowHeight) + 1 + after);
  const near = data.slice(first, end);
  const views = useRowViews(distinct(near.map(keyExtractor)), data);
  const shieldOf = useReadAgainShield(data, (rows) => rows.slice(first, end).map(keyExtractor));

  const list = useRef<ScrollViewInstance>(null);
  const answered = useRef(question);
  useLayoutEffect(() => {
    // A list that has just come up is at its top; to say so would have the browser measure the whole page.
    if (answered.current === question) return;
    answered.current = question;
    list.current?.scrollTo({ y: 0, animated: false });
  }, [question]);

  const isEndNear = end === data.length;
  const reachEnd = useEffectEvent(() => onEndReached?.());
  useEffect(() => {
    if (isEndNear) reachEnd();
  }, [isEndNear, data.length]);

  return (
    <View style={styles.list}>
      <Placeholders count={Math.ceil(windowHeight / rowHeight)} rowHeight={rowHeight} />
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={1}
        onScroll={({ nativeEvent }) => {
          const { y } = nativeEvent.contentOffset;
          setPlace((last) =>
            rowAt(tops, y) === rowAt(tops, last.offset) ? last : { offset: y, down: y > last.offset },
          );
        }}
        refreshControl={
          onRefresh && <RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={onRefresh} />
        }
        contentContainerStyle={styles.content}
      >
        <View style={{ height: tops.at(-1) }}>
          {views.map(({ view, place }) => (
            <Row
              key={view}
              item={near[place]!}
              index={first + place}
              top={tops[first + place]!}
              shield={shieldOf(keyExtractor(near[place]!))}
              {...{ renderRow, extraData }}
            />
          ))}
        </View>
        <View style={styles.rest}>{foot}</View>
      </ScrollView>
    </View>
  );
}

/** A list that grows while its pages are fetched may hold a row twice. */
const distinct = (keys: string[]) => keys.map((key, place) => (keys.indexOf(key) < place ? `${key} ${place}` : key));

type RowProps<Item> = Pick<RowListProps<Item>, 'renderRow' | 'extraData'> & {
  item: Item;
  index: number;
  top: number;
  shield: ViewStyle | undefined;
};

const Row = memo(
  function Row<Item>({ item, index, top, shield, renderRow }: RowProps<Item>) {
    return <View style={[styles.row, { top }, shield]}>{renderRow(item, index)}</View>;
  },
  (last, next) =>
    last.item === next.item &&
    last.index === next.index &&
    last.top === next.top &&
    last.shield === next.shield &&
    last.extraData === next.extraData,
) as <Item>(props: RowProps<Item>) => ReactElement;

/** Lies behind the rows, for the moments when a thrown list is faster than they can be drawn. */
const Placeholders = memo(function Placeholders({ count, rowHeight }: { count: number; rowHeight: number }) {
  return (
    <View aria-hidden style={styles.placeholders}>
      {Array.from({ length: count }, (_, index) => (
        <View key={index} style={[styles.placeholder, { height: rowHeight }]}>
          <View style={styles.lead} />
          <View style={styles.title} />
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  list: { flex: 1, overflow: 'hidden' },
  content: { flexGrow: 1 },
  row: { position: 'absolute', left: 0, right: 0 },
  rest: { flexGrow: 1, backgroundColor: colors.surface },
  placeholders: { position: 'absolute', top: 0, left: 0, right: 0 },
  placeholder: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, paddingHorizontal: spacing.md },
  lead: { width: LIST_LEAD_DP, height: LIST_LEAD_DP, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
  title: { width: '40%', height: spacing.md, borderRadius: shape.field, backgroundColor: colors.surfaceSoft },
});
