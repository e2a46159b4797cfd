import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Screen, ScreenContainer } from 'react-native-screens';

export interface KeptScreenProps {
  visible: boolean;
  children: ReactNode;
}

export const KeptScreens = ({ children }: { children: ReactNode }) => (
  <ScreenContainer hasTwoStates style={styles.fill}>
    {children}
  </ScreenContainer>
);

/** A hidden one costs no drawing, but keeps its layout: showing it again moves nothing. */
export const KeptScreen = ({ visible, children }: KeptScreenProps) => (
  <Screen activityState={visible ? 2 : 0} style={StyleSheet.absoluteFill}>
    {children}
  </Screen>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
