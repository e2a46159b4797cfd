import { useEffect, useRef } from 'react';
import { Keyboard } from 'react-native';
import { onKeyboard } from '../../platform/keyboard';
import { useKeyboardVisible } from '../../ui/kit/keyboard-visible';

/** For a window that opens from a search: it would be laid out for the half of the screen that the keyboard leaves. */
export function useAfterKeyboard(): (open: () => void) => void {
  const isVisible = useKeyboardVisible();
  const forget = useRef<(() => void) | null>(null);
  useEffect(() => () => forget.current?.(), []);
  return (open) => {
    forget.current?.();
    if (!isVisible) return open();
    forget.current = onKeyboard('hidden', () => {
      forget.current?.();
      open();
    });
    Keyboard.dismiss();
  };
}
