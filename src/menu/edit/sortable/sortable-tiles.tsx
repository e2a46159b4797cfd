import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { floatShadow, shape, spacing } from '../../../ui/kit/theme';
import type { ScrollPlace } from './scroll-place';
import { TileDrag, type HeldTile } from './tile-drag';
import type { GripHost } from './tile-grip';

interface SortableTilesProps {
  ids: readonly string[];
  /** Null for a row, whose tiles are as wide as their names. */
  columns: number | null;
  scroll: ScrollPlace;
  /** Where the tiles begin in what is scrolled. */
  start?: () => number;
  /** Without a host for its grip the tile can't be dragged. */
  renderTile(id: string, grip: GripHost | null): ReactNode;
  /** Keeps its place after the last tile. */
  foot?: ReactNode;
  canDrag: boolean;
  onSort(order: readonly string[]): void;
  onTileLayout?: (id: string, top: number) => void;
  style?: StyleProp<ViewStyle>;
}

const AT_START = () => 0;

/** Tiles that are brought in another order by dragging them at their grips. */
export function SortableTiles(props: SortableTilesProps) {
  const { columns, renderTile, foot, canDrag, onTileLayout, style } = props;
  // What was dropped stays where it was put, until the menu itself says otherwise.
  const [sorted, setSorted] = useState<readonly string[] | null>(null);
  const ids = sorted ?? props.ids;
  const [held, show] = useState<HeldTile | null>(null);
  const [width, setWidth] = useState(0);
  const { drag, grip, moved, scrolled } = useTileDrag(props, show, setSorted);
  useLayoutEffect(() => drag.setTiles(ids), [drag, ids]);

  const side = columns === null ? undefined : Math.floor((width - spacing.sm * (columns - 1)) / columns);
  const cell = columns !== null && { width: side };
  const measured = (id: string, { nativeEvent: { layout } }: LayoutChangeEvent) => {
    drag.measured(id, layout);
    onTileLayout?.(id, layout.y);
  };
  return (
    <View
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.tiles, columns !== null && styles.grid, style]}
    >
      {(columns === null || width > 0) && (
        <>
          {ids.map((id) => {
            const shift = held?.shifts.get(id);
            return (
              <View
                key={id}
                onLayout={(event) => measured(id, event)}
                style={[
                  cell,
                  shift && { transform: [{ translateX: shift.x }, { translateY: shift.y }] },
                  held?.id === id && styles.away,
                ]}
              >
                {renderTile(id, canDrag ? grip : null)}
              </View>
            );
          })}
          {foot && <View style={cell}>{foot}</View>}
        </>
      )}
      {held && (
        <UnderFinger box={held.box} moved={moved} scrolled={scrolled}>
          {renderTile(held.id, null)}
        </UnderFinger>
      )}
    </View>
  );
}

/** What the grips call: it never changes, and does what the last drawing wants. */
function useTileDrag(
  props: SortableTilesProps,
  show: (held: HeldTile | null) => void,
  keep: (order: readonly string[]) => void,
) {
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const moved = useSharedValue({ x: 0, y: 0 });
  const scrolled = useSharedValue({ x: 0, y: 0 });
  const [host] = useState(() => {
    const { scroll } = props;
    const drag = new TileDrag({
      scroll,
      start: () => (latest.current.start ?? AT_START)(),
      show,
      scrolled: (distance) => scrolled.set({ x: 0, y: 0, [scroll.axis]: distance }),
    });
    const grip: GripHost = {
      moved,
      move: (id, x, y) => drag.move(id, x, y),
      end(isDropped) {
        const order = drag.drop();
        if (!isDropped || !order) return;
        keep(order);
        latest.current.onSort(order);
      },
    };
    return { drag, grip };
  });
  useEffect(() => () => host.drag.stop(), [host]);
  return { ...host, moved, scrolled };
}

interface UnderFingerProps extends Pick<GripHost, 'moved'> {
  box: HeldTile['box'];
  scrolled: GripHost['moved'];
  children: ReactNode;
}

function UnderFinger({ box: { x, y, width, height }, moved, scrolled, children }: UnderFingerProps) {
  const followed = useAnimatedStyle(() => {
    const [finger, tiles] = [moved.get(), scrolled.get()];
    return { transform: [{ translateX: finger.x + tiles.x }, { translateY: finger.y + tiles.y }] };
  });
  return (
    <Animated.View style={[styles.copy, { left: x, top: y, width, minHeight: height }, followed]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', gap: spacing.sm },
  grid: { flexWrap: 'wrap' },
  away: { opacity: 0 },
  copy: { position: 'absolute', zIndex: 1, pointerEvents: 'none', borderRadius: shape.tile, ...floatShadow.panel },
});
