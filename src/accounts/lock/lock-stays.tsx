import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';

/** A locked till stays covered when its lock page can't be drawn: behind it somebody's work is open. */
export function LockStays({ children }: { children: ReactNode }) {
  const { locked } = useTillAccounts();
  return (
    <ErrorCatcher what="account" page={locked ? (retry) => <NobodyIn onRetry={retry} /> : undefined}>
      {children}
    </ErrorCatcher>
  );
}

const NobodyIn = ({ onRetry }: { onRetry: () => void }) => (
  <PosModal visible animationType="none" statusBarTranslucent navigationBarTranslucent>
    <Screen padded style={styles.page}>
      <PosText style={styles.text}>Non riesco a leggere chi può entrare. La memoria del dispositivo è piena?</PosText>
      <PosButton label="Riprova" onPress={onRetry} />
    </Screen>
  </PosModal>
);

const styles = StyleSheet.create({
  page: { alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  text: { textAlign: 'center' },
});
