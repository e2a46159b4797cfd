import type { ReactNode } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { noteUserActivity } from '../user-activity';
import { DiskNote } from './disk-note';
import { noteFocus } from './return-focus';

const noteTouch = (event: { stopPropagation: () => void }) => {
  noteUserActivity();
  // A touch in a dialog would be told to the window behind it as well, and count twice.
  event.stopPropagation();
};

// In a browser a mouse is a finger too, and both are pointers.
const TOUCHES = Platform.OS === 'web' ? { onPointerDown: noteTouch } : { onTouchStart: noteTouch };

/** The root of every window of the till: it recognises gestures and winds the clock of the automatic lock. */
export function TouchRoot({ children }: { children: ReactNode }) {
  return (
    <GestureHandlerRootView onFocus={noteFocus} style={styles.fill} {...TOUCHES}>
      {children}
      <DiskNote />
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
