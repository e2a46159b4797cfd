import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { DRAG_ACTIVATION_MS } from '../scroll/line-drag';
import type { RowHost } from './row-host';
import { HANDLE_WIDTH_DP } from './row-styles';

interface DragHandleProps {
  id: string;
  list: RowHost;
}

export const DragHandle = memo(function DragHandle({ id, list: { dragged, drag, endDrag } }: DragHandleProps) {
  const pan = usePanGesture({
    activateAfterLongPress: DRAG_ACTIVATION_MS,
    onUpdate: ({ translationY }) => {
      'worklet';
      dragged.set(translationY);
      scheduleOnRN(drag, id, translationY);
    },
    onDeactivate: ({ canceled }) => {
      'worklet';
      scheduleOnRN(endDrag, id, !canceled);
    },
  });
  return (
    <GestureDetector gesture={pan}>
      <View style={styles.handle}>
        <PosIcon name="grip-vertical" tone="muted" />
      </View>
    </GestureDetector>
  );
});

const styles = StyleSheet.create({
  handle: {
    width: HANDLE_WIDTH_DP,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    opacity: 0.5,
  },
});
