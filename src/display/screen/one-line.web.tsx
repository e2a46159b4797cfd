import { useState } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import { DisplayText } from './display-text';
import type { OneLineProps } from './one-line-props';

/** Browsers make no text smaller by themselves. It is measured at its full size, and drawn as small as it has to be. */
export function OneLine(text: OneLineProps) {
  const [room, setRoom] = useState(0);
  const [wanted, setWanted] = useState(0);
  const scale = wanted > room && room > 0 ? room / wanted : 1;
  const widthInto = (set: (width: number) => void) => (event: LayoutChangeEvent) => set(event.nativeEvent.layout.width);
  return (
    <View onLayout={widthInto(setRoom)} style={styles.room}>
      <DisplayText {...text} onLayout={widthInto(setWanted)} style={[styles.line, { transform: [{ scale }] }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  room: { alignSelf: 'stretch', alignItems: 'center' },
  line: { flexShrink: 0, whiteSpace: 'nowrap' } as object,
});
