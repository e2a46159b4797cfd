import { useState } from 'react';
import { PixelRatio, ScrollView, StyleSheet, View } from 'react-native';
import {
  autoShapePosition,
  clearPart,
  fitScale,
  FLOOR_DEFAULT_SHAPE_SIZE,
  floorBounds,
  isOnTop,
  type Box,
} from '../../../domain/floor/canvas-geometry';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
import { CuedScroll } from '../../../ui/kit/surfaces/cued-scroll';
import { Row } from '../../../ui/kit/layout/row';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTextScale } from '../../../ui/kit/text/text-scale';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';
import type { PlanShape } from './floor-plan';
import { TableOnPlan } from './table-on-plan';
import { TONE_LOOKS } from './tone-looks';

export interface FloorCanvasProps {
  shapes: readonly PlanShape[];
  /** Shrinks the plan to the width that is there. */
  scaled: boolean;
  legend?: boolean;
  /** What stands there when there is nothing to draw. */
  emptyLabel: string;
  /** Both get the id of the shape, and should stay the same functions: another one draws every table again. */
  onPressShape: (id: string) => void;
  onLongPressShape?: (id: string) => void;
}

const MARGIN = 40;
const MIN_SCALE = 0.5;

/** The plan of one floor. */
export function FloorCanvas({ shapes, scaled, legend = false, emptyLabel, ...presses }: FloorCanvasProps) {
  const [width, setWidth] = useState<number | null>(null);
  const isReady = !scaled || width !== null;
  return (
    <View style={styles.canvas} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {shapes.length === 0 ? (
        <View style={styles.empty}>
          <PosText tone="muted" style={styles.emptyText}>
            {emptyLabel}
          </PosText>
        </View>
      ) : (
        isReady && <Plan shapes={shapes} availableWidth={scaled ? width : null} {...presses} />
      )}
      {legend && <Legend />}
    </View>
  );
}

interface PlanProps extends Pick<FloorCanvasProps, 'shapes' | 'onPressShape' | 'onLongPressShape'> {
  /** Null draws the plan in its own size. */
  availableWidth: number | null;
}

/** A smaller plan has smaller tables, but its texts stay as large as everywhere. */
function Plan({ shapes, availableWidth, onPressShape, onLongPressShape }: PlanProps) {
  const textScale = useTextScale() * PixelRatio.getFontScale();
  const plan = floorBounds(shapes, MARGIN);
  const scale = availableWidth === null ? 1 : fitScale(plan.width, availableWidth, MIN_SCALE);
  const shieldOf = useMovedRowsShield(useSlots(shapes.map(placeOf)));
  const boxes = shapes.map(({ x, y, width, height }, index): Box => {
    const automatic = autoShapePosition(index);
    return {
      left: (x ?? automatic.left) * scale,
      top: (y ?? automatic.top) * scale,
      width: (width ?? FLOOR_DEFAULT_SHAPE_SIZE) * scale,
      height: (height ?? FLOOR_DEFAULT_SHAPE_SIZE) * scale,
    };
  });
  return (
    <CuedScroll>
      <ScrollView horizontal style={{ height: plan.height * scale }}>
        <View style={{ width: plan.width * scale, height: plan.height * scale }}>
          {shapes.map(({ x, y, width: _width, height: _height, ...shape }, index) => {
            const box = boxes[index]!;
            const onTop = boxes.filter((other) => isOnTop(other, box));
            const clear = clearPart(box, onTop);
            return (
              <TableOnPlan
                key={shape.id}
                {...shape}
                {...box}
                clearLeft={clear.left}
                clearTop={clear.top}
                clearWidth={clear.width}
                clearHeight={clear.height}
                isOnTop={boxes.some((other) => isOnTop(box, other))}
                textScale={textScale}
                shield={shieldOf(placeOf({ ...shape, x, y }))}
                onPress={onPressShape}
                onLongPress={onLongPressShape}
              />
            );
          })}
        </View>
      </ScrollView>
    </CuedScroll>
  );
}

const placeOf = ({ id, x, y }: Pick<PlanShape, 'id' | 'x' | 'y'>) => `${id} ${x} ${y}`;

/** A table that is carried off moves none of the others: each keeps its place in the list. */
function useSlots(places: readonly string[]): readonly string[] {
  const [slots] = useState(() => new Set<string>());
  for (const place of places) slots.add(place);
  const standing = new Set(places);
  return Array.from(slots, (place) => (standing.has(place) ? place : ''));
}

const Legend = () => (
  <View style={styles.legend}>
    {Object.values(TONE_LOOKS).map(({ caption, box }) => (
      <Row key={caption} center>
        <View style={[box, styles.swatch]} />
        <PosText variant="caption" tone="muted">
          {caption}
        </PosText>
      </Row>
    ))}
  </View>
);

const styles = StyleSheet.create({
  canvas: { flex: 1, overflow: 'hidden', backgroundColor: colors.canvas },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  emptyText: { textAlign: 'center' },
  legend: { flexDirection: 'row', gap: spacing.md, padding: spacing.sm, pointerEvents: 'none' },
  swatch: { width: spacing.md, height: spacing.md, borderWidth: stroke.thin, borderRadius: radius.sm / 2 },
});
