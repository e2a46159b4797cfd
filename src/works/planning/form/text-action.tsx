import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';

export function TextAction({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <PosPressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={styles.action}>
      <PosText tone="primary" weight="medium">
        {label}
      </PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({ action: { minHeight: MIN_TARGET_DP, justifyContent: 'center' } });
