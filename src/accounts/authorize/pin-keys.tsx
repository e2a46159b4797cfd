import { StyleSheet, View } from 'react-native';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, spacing } from '../../ui/kit/theme';
import { PinDots, PinPad } from '../lock/pin-pad';
import type { PinKey } from '../lock/pin-pad';

interface PinKeysProps {
  length: number;
  filled: number;
  onKey: (key: PinKey) => void;
  /** What was wrong with the last PIN. */
  message: string | null;
}

/** The keys of a PIN as a dialog shows them. The message has its place from the start: a pad that moves takes wrong digits. */
export function PinKeys({ length, filled, onKey, message }: PinKeysProps) {
  const isPhone = useIsPhone();
  return (
    <View style={styles.keys}>
      <PinDots length={length} filled={filled} />
      <PinPad stretch={isPhone} onKey={onKey} />
      <PosText
        accessibilityRole={message === null ? undefined : 'alert'}
        variant="caption"
        tone="danger"
        weight="medium"
        style={styles.message}
      >
        {message}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  keys: { alignItems: 'center', gap: spacing.md, paddingTop: spacing.sm },
  message: { minHeight: line(fontSize.caption), textAlign: 'center' },
});
