import { ScrollView, StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { spacing } from '../../../ui/kit/theme';
import type { Jump } from '../actions/jumps';

export function JumpStrip({ jumps, onJump }: { jumps: readonly Jump[]; onJump: (key: Jump['key']) => void }) {
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.jumps}
    >
      {jumps.map(({ key, label }) => (
        <PosButton key={key} label={label} variant="soft" color="neutral" onPress={() => onJump(key)} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0 },
  jumps: { gap: spacing.sm, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
});
