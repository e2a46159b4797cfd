import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTouchLost } from '../lost-touch';
import { useObserved } from '../observed';
import { PosText } from '../text/pos-text';
import { colors, floatShadow, spacing } from '../theme';
import { Panel } from './panel';

/** Stands in whichever window is in front, and takes no touch itself. */
export const DiskNote = () => (useObserved(isTouchLost) ? <Note /> : null);

function Note() {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.place, { top: top + spacing.sm }]}>
      <Panel style={styles.note}>
        <PosText accessibilityRole="alert" tone="warning" weight="medium">
          Memoria piena o occupata: controlla che l’ultimo tocco abbia avuto effetto.
        </PosText>
      </Panel>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: spacing.md, right: spacing.md, alignItems: 'center', pointerEvents: 'none' },
  note: { maxWidth: 720, paddingVertical: spacing.sm, borderColor: colors.warning, ...floatShadow.panel },
});
