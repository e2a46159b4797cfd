import { useEffect, useRef } from 'react';
import { View, type ViewInstance } from 'react-native';
import { focusButton } from '../surfaces/focus-first';
import { PosButton, type PosButtonProps } from './pos-button';

/** What Enter means in a window that has just opened. Otherwise it presses the window's first button. */
export function EnterButton(button: PosButtonProps) {
  const place = useRef<ViewInstance>(null);
  useEffect(() => focusButton(place.current), []);
  return (
    <View ref={place}>
      <PosButton {...button} />
    </View>
  );
}
