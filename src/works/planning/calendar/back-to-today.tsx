import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';

/** What is shown; a tap leads back to today. */
export function BackToToday({ title, onPress }: { title: string; onPress: () => void }) {
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint="Torna a oggi"
      onPress={onPress}
      style={styles.title}
    >
      <PosText weight="bold" numberOfLines={1}>
        {title}
      </PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  title: { flexGrow: 1, flexShrink: 1, minHeight: MIN_TARGET_DP, justifyContent: 'center' },
});
