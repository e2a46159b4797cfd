import { useEffect, useState } from 'react';
import { onKeyboard } from '../../platform/keyboard';

/** True from the moment the soft keyboard begins to show until it is gone. */
export function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(false);
  useEffect(() => {
    const endShowing = onKeyboard('showing', () => setVisible(true));
    const endHidden = onKeyboard('hidden', () => setVisible(false));
    return () => {
      endShowing();
      endHidden();
    };
  }, []);
  return visible;
}
