import type { ReactNode } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { noteUserActivity } from '../user-activity';

// A mouse on a desk is a finger too, and the browser tells of both as a pointer.
const NOTE_TOUCHES =
  Platform.OS === 'web' ? { onPointerDownCapture: noteUserActivity } : { onTouchStartCapture: noteUserActivity };

/** The root of every window of the till: it recognises gestures and winds the clock of the automatic lock. */
export function TouchRoot({ children }: { children: ReactNode }) {
  return (
    <GestureHandlerRootView style={styles.fill} {...NOTE_TOUCHES}>
      {children}
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
