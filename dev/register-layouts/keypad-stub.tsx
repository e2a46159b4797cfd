/*
 * Small digit pad that keeps only the typed digits itself and hands everything the parent needs
 * for its confirm button back through onConfirmStateChange. Mode and selection belong to the
 * parent, and a change of mode resets the digits to '0'.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { KEYPAD_MODE_GLYPH, keypadBlockOf, popKeypadDigit, pushKeypadDigits } from '../../src/domain/register/keypad';
import { PosDigitPad } from '../../src/ui/kit/controls/pos-digit-pad';

export function Keypad({ mode, selection, disabled, onConfirmStateChange, onModeChange }: any) {
  const [digits, setDigits] = useState('0');
  useEffect(() => setDigits('0'), [mode]);
  // With no dependency list this runs after every render, because selection.get() is read outside
  // React's state. Each report is a new object, so a parent that stores it unconditionally could
  // re-render in a loop.
  useEffect(() => {
    const block = keypadBlockOf({
      mode,
      digits,
      selectionCount: selection.get().length,
      disabled,
      busy: false,
      orderPaidCents: 0,
    });
    onConfirmStateChange({
      mode,
      glyph: mode && KEYPAD_MODE_GLYPH[mode as 'amount'],
      displayText: digits,
      digits,
      canConfirm: !block,
      block,
      offText: null,
      confirm: () => onModeChange(null),
    });
  });
  return (
    <View style={{ flexGrow: 1 }}>
      <PosDigitPad
        onKey={(key) => setDigits(key === 'backspace' ? popKeypadDigit(digits) : pushKeypadDigits(digits, key))}
      />
    </View>
  );
}
