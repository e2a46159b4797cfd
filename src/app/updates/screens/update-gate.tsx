import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors } from '../../../ui/kit/theme';
import { UpdateDialog } from './update-dialog';

/** The whole app, and over it the update that it can't go on without. */
export const UpdateGate = ({ children }: { children: ReactNode }) => (
  <View style={styles.gate}>
    {children}
    <UpdateDialog />
  </View>
);

const styles = StyleSheet.create({ gate: { flex: 1, backgroundColor: colors.background } });
