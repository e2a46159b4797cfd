import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../../ui/kit/sizes';
import { PosIcon } from '../../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../../ui/kit/theme';

interface RadioRowProps {
  label: string;
  caption?: string | null;
  on: boolean;
  onPress: () => void;
}

/** One of several, of which one is chosen. */
export const RadioRow = ({ label, caption, on, onPress }: RadioRowProps) => (
  <PosPressable
    accessibilityRole="radio"
    accessibilityLabel={label}
    accessibilityState={{ checked: on }}
    onPress={onPress}
    style={styles.row}
  >
    <PosIcon name={on ? 'circle-check' : 'circle'} tone={on ? 'primary' : 'muted'} size="title" />
    <View style={styles.texts}>
      <PosText numberOfLines={2} tone={on ? 'primary' : 'default'}>
        {label}
      </PosText>
      {caption && (
        <PosText variant="caption" tone="muted">
          {caption}
        </PosText>
      )}
    </View>
  </PosPressable>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  texts: { flex: 1 },
});
