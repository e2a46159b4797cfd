import { memo, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { PosIcon, type PosIconTone } from '../../../ui/kit/text/pos-icon';
import type { Point } from './scroll-place';
import { DRAG_ACTIVATION_MS } from './tile-drag';

export interface GripHost {
  /** How far the finger is from where it took the tile. */
  moved: SharedValue<Point>;
  move(id: string, moved: Point, at: Point): void;
  end(id: string, isDropped: boolean): void;
}

interface TileGripProps {
  id: string;
  host: GripHost;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Takes a tile by what it holds. */
export const TileGrip = memo(function TileGrip({ id, host: { moved, move, end }, style, children }: TileGripProps) {
  const pan = usePanGesture({
    activateAfterLongPress: DRAG_ACTIVATION_MS,
    onUpdate: ({ translationX, translationY, absoluteX, absoluteY }) => {
      'worklet';
      const distance = { x: translationX, y: translationY };
      moved.set(distance);
      scheduleOnRN(move, id, distance, { x: absoluteX, y: absoluteY });
    },
    onDeactivate: ({ canceled }) => {
      'worklet';
      scheduleOnRN(end, id, !canceled);
    },
  });
  return (
    <GestureDetector gesture={pan}>
      <View style={style}>{children}</View>
    </GestureDetector>
  );
});

export const DragGrip = ({ tone = 'muted' }: { tone?: PosIconTone }) => (
  <View style={styles.grip}>
    <PosIcon name="grip-vertical" tone={tone} />
  </View>
);

const styles = StyleSheet.create({ grip: { alignItems: 'center', justifyContent: 'center' } });
