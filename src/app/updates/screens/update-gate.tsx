import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors } from '../../../ui/kit/theme';
import { ErrorCatcher } from '../../../ui/pages/error-catcher';
import { UpdateDialog } from './update-dialog';

/** The whole app, and over it the update that it can't go on without. */
export const UpdateGate = ({ children }: { children: ReactNode }) => (
  <View style={styles.gate}>
    {children}
    <ErrorCatcher what="aggiornamento">
      <UpdateDialog />
    </ErrorCatcher>
  </View>
);

const styles = StyleSheet.create({ gate: { flex: 1, backgroundColor: colors.background } });
