import { StyleSheet, View } from 'react-native';
import { useIsPhone } from '../../ui/kit/screen-class';
import { spacing } from '../../ui/kit/theme';
import { PinDots, PinPad } from './pin-pad';
import type { PinKey } from './pin-pad';
import { Refusal } from './refusal';

interface PinKeysProps {
  length: number;
  filled: number;
  onKey: (key: PinKey) => void;
  /** What was wrong with the last PIN. Told above the keys, where no hand covers it. */
  refusal: string | null;
}

/** Where a PIN is typed. */
export function PinKeys({ length, filled, onKey, refusal }: PinKeysProps) {
  const isPhone = useIsPhone();
  return (
    <View style={styles.keys}>
      <Refusal reason={refusal} />
      <PinDots length={length} filled={filled} />
      <PinPad stretch={isPhone} onKey={onKey} />
    </View>
  );
}

const styles = StyleSheet.create({ keys: { alignItems: 'center', gap: spacing.md, width: '100%' } });
