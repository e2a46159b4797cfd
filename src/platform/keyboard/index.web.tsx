// A till in a browser stands on a desk: its keyboard covers nothing.
import { Fragment } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { KeyboardBarProps, KeyboardPhase, KeyboardRoomProps, KeyboardScrollProps } from './keyboard';

export function onKeyboard(_phase: KeyboardPhase, _listener: () => void): () => void {
  return () => {};
}

export const KeyboardRoot = Fragment;

export function KeyboardRoom({ children }: KeyboardRoomProps) {
  return <View style={styles.room}>{children}</View>;
}

export function KeyboardScroll({ follow: _follow, clearance: _clearance, ...scroll }: KeyboardScrollProps) {
  return <ScrollView {...scroll} />;
}

export function KeyboardBar(_bar: KeyboardBarProps) {
  return null;
}

const styles = StyleSheet.create({ room: { flex: 1 } });
