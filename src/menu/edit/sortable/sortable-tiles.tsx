import { useEffect, useLayoutEffect, useRef, useState, type ReactNode, type Ref } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { Row } from '../../../ui/kit/layout/row';
import { floatShadow, shape, spacing } from '../../../ui/kit/theme';
import type { ScrollPlace } from './scroll-place';
import { TileDrag, type HeldTile } from './tile-drag';
import type { GripHost } from './tile-grip';

interface SortableTilesProps {
  ids: readonly string[];
  /** Null for a row, whose tiles are as wide as their names. */
  grid: { columns: number; tileWidth: number } | null;
  scroll: ScrollPlace;
  /** Without a host for its grip the tile can't be dragged. */
  renderTile(id: string, grip: GripHost | null): ReactNode;
  /** Keeps its place after the last tile. */
  foot?: ReactNode;
  canDrag: boolean;
  onSort(order: readonly string[]): void;
  /** A finger was held on a grip and went nowhere. */
  onRest(id: string): void;
  /** A tile that somebody looks for. */
  sought?: { id: string; ref: Ref<ViewInstance> } | null;
}

/** Tiles that are brought in another order by dragging them at their grips. */
export function SortableTiles(props: SortableTilesProps) {
  const { ids, grid, renderTile, foot, canDrag, sought } = props;
  const [held, show] = useState<HeldTile | null>(null);
  const { drag, grip, moved, scrolled } = useTileDrag(props, show);
  const columns = grid?.columns ?? null;
  useLayoutEffect(() => drag.setTiles(ids, columns), [drag, ids, columns]);

  const cell = grid && { width: grid.tileWidth };
  return (
    <Row wrap={grid !== null}>
      {ids.map((id) => {
        const shift = held?.shifts.get(id);
        return (
          <View
            key={id}
            ref={sought?.id === id ? sought.ref : undefined}
            onLayout={({ nativeEvent }) => drag.measured(id, nativeEvent.layout)}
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
      {held && (
        <UnderFinger box={held.box} moved={moved} scrolled={scrolled}>
          {renderTile(held.id, null)}
        </UnderFinger>
      )}
    </Row>
  );
}

/** What the grips call: it never changes, and does what the last drawing wants. */
function useTileDrag(props: SortableTilesProps, show: (held: HeldTile | null) => void) {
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
      gap: spacing.sm,
      show,
      scrolled: (distance) => scrolled.set({ x: 0, y: 0, [scroll.axis]: distance }),
    });
    const grip: GripHost = {
      moved,
      move: (id, distance, at) => drag.move(id, distance, at),
      end(id, isDropped) {
        if (!drag.isMoving) return isDropped && latest.current.onRest(id);
        const order = drag.drop();
        if (isDropped && order) latest.current.onSort(order);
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
  away: { opacity: 0 },
  copy: { position: 'absolute', zIndex: 1, pointerEvents: 'none', borderRadius: shape.tile, ...floatShadow.panel },
});
