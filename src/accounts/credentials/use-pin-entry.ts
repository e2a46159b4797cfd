import { useEffect, useRef, useState } from 'react';
import type { PinKey } from './pin-pad';

/** Long enough for the last dot to be drawn before the check holds the thread. */
const DRAW_MS = 16;

export interface PinEntry {
  /** How many digits the dots show. */
  filled: number;
  onKey: (key: PinKey) => void;
}

/**
 * Collects the digits of a PIN, hands them over once there are `length`, and starts again. Fast fingers type several
 * digits before the screen is drawn again, and none may be lost: they are kept beside the drawn state.
 */
export function usePinEntry(length: number, onFull: (pin: string) => void): PinEntry {
  const typed = useRef('');
  const check = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [filled, setFilled] = useState(0);
  useEffect(() => () => clearTimeout(check.current), []);

  const write = (pin: string) => {
    typed.current = pin;
    setFilled(pin.length);
  };
  const onKey = (key: PinKey) => {
    if (typed.current.length >= length) return;
    write(key === 'backspace' ? typed.current.slice(0, -1) : typed.current + key);
    if (typed.current.length < length) return;
    check.current = setTimeout(() => {
      const pin = typed.current;
      write('');
      onFull(pin);
    }, DRAW_MS);
  };
  return { filled, onKey };
}
