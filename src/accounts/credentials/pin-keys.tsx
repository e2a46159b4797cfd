import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import { spacing } from '../../ui/kit/theme';
import { onTypedDigit } from '../../ui/kit/typed-digits';
import { PinDots, PinPad, type PinKey } from './pin-pad';
import { Refusal } from './refusal';

interface PinKeysProps {
  length: number;
  filled: number;
  onKey: (key: PinKey) => void;
  /** What was wrong with the last PIN. Told above the keys, where no hand covers it. */
  refusal: string | null;
  /** What else can be done about the PIN. */
  children?: ReactNode;
}

/** Where a PIN is typed. */
export function PinKeys({ length, filled, onKey, refusal, children }: PinKeysProps) {
  const onTyped = useEffectEvent(onKey);
  useEffect(() => onTypedDigit((digit) => onTyped(digit)), []);
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  if (isLow) {
    return (
      <View style={styles.beside}>
        <View style={styles.typed}>
          <Refusal reason={refusal} />
          <PinDots length={length} filled={filled} />
          {children}
        </View>
        <PinPad low onKey={onKey} />
      </View>
    );
  }
  return (
    <View style={styles.keys}>
      <Refusal reason={refusal} />
      <PinDots length={length} filled={filled} />
      <PinPad stretch={isPhone} onKey={onKey} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  keys: { alignItems: 'center', gap: spacing.md, width: '100%' },
  beside: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, width: '100%' },
  typed: { flex: 1, alignItems: 'center', gap: spacing.md },
});
