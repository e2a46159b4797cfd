import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { KeptScreenProps } from './kept-screens';

export const KeptScreens = ({ children }: { children: ReactNode }) => <View style={styles.fill}>{children}</View>;

/** A hidden one keeps its size, or its lists would start again from nothing. */
export const KeptScreen = ({ visible, children }: KeptScreenProps) => (
  <View style={[StyleSheet.absoluteFill, !visible && HIDDEN]}>{children}</View>
);

const HIDDEN = { visibility: 'hidden' } as ViewStyle;
const styles = StyleSheet.create({ fill: { flex: 1 } });
