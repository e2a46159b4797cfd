import { useEffect, useLayoutEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { Dimensions, StyleSheet, View, type ScrollViewInstance } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, type SharedValue } from 'react-native-reanimated';
import { readItem, readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { ruleText } from '../../sync/refusals/rule-text';
import { DOUBLE_TAP_MS, useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { TextScale, useTextScale } from '../../ui/kit/text/text-scale';
import { colors, floatShadow, spacing, stroke, textScale } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import type { SelectionStore } from '../selection/selection-store';
import { readListedOrder, type ListedLine } from './listed-order';
import { DepositLine, DiscountRow, EmptyOrder } from './rows/closing-rows';
import { CourseSeparator } from './rows/course-separator';
import { ItemRow } from './rows/item-row';
import type { RowHost } from './rows/row-host';
import { RowTaps } from './rows/row-taps';
import { LineDrag, type LiftedRow } from './scroll/line-drag';
import { LineScroll } from './scroll/line-scroll';
import { RowPlaces } from './scroll/row-places';

interface OrderLinesProps {
  orderId: string;
  selection: SelectionStore;
  onToggle(ids: readonly string[]): void;
  /** Says why a tap did nothing. */
  onBlocked(text: string): void;
  /** Gets the new sequence of all lines that can be dragged. The list shows what is stored, whatever it answers. */
  onReorder?: (ids: readonly string[]) => boolean;
  /** The marker of the course that new lines join. */
  activeCourseId?: string | null;
  onStep?: (lineId: string, by: 1 | -1) => void;
  onSplit?: (lineId: string) => void;
  canSplit?: (line: WorkOrderItem, lines: readonly WorkOrderItem[]) => boolean;
}

/** What a stepper takes of a line, and what a name and an amount need beside it at their usual size. */
const STEPPER_DP = 220;
const TEXTS_DP = 140;

/** What a line needs to hold a long word beside an amount, at their usual size. */
const LINE_DP = 235;

/** What the list takes up of the window, until it was laid out. */
const LIKELY_SHARE = 0.5;

/** The lines of an order in the kitchen's sequence, then what was taken off the total and what was paid on it. */
export function OrderLines(props: OrderLinesProps) {
  const { db } = useTill();
  const { orderId, selection, activeCourseId = null, onReorder, onStep } = props;
  const { isOpen, lines, ids, discount, deposits } = readListedOrder(db, orderId, activeCourseId);
  const [lifted, setLifted] = useState<LiftedRow | null>(null);
  const view = useRef<ScrollViewInstance>(null);
  const { list, drag, places, setWidth } = useRowHost(props, isOpen, view, setLifted);
  const hasHandles = isOpen && onReorder !== undefined;
  useLayoutEffect(() => {
    drag.setRows(ids, hasHandles ? lines.filter(({ canMove }) => canMove).map(({ id }) => id) : []);
  }, [drag, ids, lines, hasHandles]);

  const chosenScale = useTextScale();
  const [bearable, setBearable] = useState(Infinity);
  const laidOut = (width: number) => {
    setWidth(width);
    // A list that bears every size isn't drawn again.
    setBearable(width < LINE_DP * textScale.XL ? Math.max(1, width / LINE_DP) : Infinity);
  };

  const shieldOf = useMovedRowsShield(ids);
  const look = { selection, list, isOpen, hasHandles };
  const renderLine = (line: ListedLine, isLifted: boolean) => {
    const Row = line.type === 'course' ? CourseSeparator : ItemRow;
    const canStep = line.canStep && onStep !== undefined;
    return <Row key={line.id} {...line} {...look} {...{ canStep, isLifted }} moved={shieldOf(line.id)} />;
  };
  const copied = lifted && lines.find(({ id }) => id === lifted.id);
  return (
    <TextScale scale={Math.min(chosenScale, bearable)}>
      <View style={styles.fill} onLayout={({ nativeEvent }) => laidOut(nativeEvent.layout.width)}>
        <LineScroll
          {...{ orderId, view, ids, places }}
          held={lifted?.id ?? null}
          renderRow={(index) => renderLine(lines[index]!, lines[index]!.id === lifted?.id)}
          foot={
            <>
              {lines.length === 0 && !discount && <EmptyOrder />}
              {discount && <DiscountRow discount={discount} {...look} />}
              {deposits.map((deposit) => (
                <DepositLine key={deposit.id} deposit={deposit} hasHandles={hasHandles} />
              ))}
            </>
          }
        />
        {copied && (
          <UnderFinger top={lifted.top} dragged={list.dragged}>
            {renderLine({ ...copied, canMove: false }, false)}
          </UnderFinger>
        )}
        {/* Over the copy, which mostly lies right where it will go. */}
        {lifted?.markAt != null && <View style={[styles.mark, { top: lifted.markAt - stroke.thick }]} />}
      </View>
    </TextScale>
  );
}

/** What the rows call: it never changes, and does what the register of the last drawing wants. */
function useRowHost(
  props: OrderLinesProps,
  isOpen: boolean,
  view: RefObject<ScrollViewInstance | null>,
  show: (lifted: LiftedRow | null) => void,
) {
  const { db } = useTill();
  const latest = useRef({ ...props, db, isOpen });
  useLayoutEffect(() => {
    latest.current = { ...props, db, isOpen };
  });
  const dragged = useSharedValue(0);
  const [host] = useState(() => {
    const places = new RowPlaces(Dimensions.get('window').height * LIKELY_SHARE);
    const scrollTo = (y: number) => view.current?.scrollTo({ y, animated: false });
    const drag = new LineDrag({ places, scrollTo, show });
    const taps = new RowTaps(DOUBLE_TAP_MS);
    let width = Infinity;
    const list: RowHost = {
      press(ids) {
        const { onToggle, onBlocked } = latest.current;
        if (!taps.count(ids[0]!)) return;
        if (latest.current.isOpen) onToggle(ids);
        else onBlocked(ruleText('order_not_open'));
        queueMicrotask(taps.drawn);
      },
      step(id, by) {
        const { db, onStep } = latest.current;
        onStep?.(id, by);
        if (readItem(db, id)?.status !== 'deleted') return;
        taps.rowGone();
        queueMicrotask(taps.drawn);
      },
      split: (id) => latest.current.onSplit?.(id),
      canSplit(id) {
        const { db, onSplit, canSplit } = latest.current;
        const line = onSplit && canSplit ? readItem(db, id) : null;
        return line !== null && canSplit!(line, readItems(db, line.orderId));
      },
      isNarrow: (textScale) => width < STEPPER_DP + TEXTS_DP * textScale,
      measured: (id, height) => places.measured(id, height),
      heightOf: (id) => places.heightOf(id),
      dragged,
      drag: (id, dy) => drag.move(id, dy),
      endDrag(id, isDropped) {
        // The finger only rested on the handle: a long tap is a tap.
        if (!drag.isMoving) return isDropped && list.press([id]);
        const sequence = drag.drop();
        if (isDropped && sequence) latest.current.onReorder?.(sequence);
      },
    };
    return { places, drag, list, setWidth: (dp: number) => void (width = dp) };
  });
  useEffect(() => () => host.drag.stop(), [host]);
  return host;
}

function UnderFinger({ top, dragged, children }: { top: number; dragged: SharedValue<number>; children: ReactNode }) {
  const moved = useAnimatedStyle(() => ({ transform: [{ translateY: dragged.get() }] }));
  return <Animated.View style={[styles.copy, { top }, moved]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  mark: {
    position: 'absolute',
    left: spacing.sm,
    right: spacing.sm,
    height: 2 * stroke.thick,
    borderRadius: stroke.thick,
    backgroundColor: colors.primary,
    pointerEvents: 'none',
  },
  copy: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none', ...floatShadow.panel },
});
