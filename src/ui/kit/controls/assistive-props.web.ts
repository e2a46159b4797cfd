import type { KeyboardEvent, MouseEvent } from 'react';
import type { ViewProps } from 'react-native';
import type { Reach } from './assistive-props';

/** What lets a keyboard and a screen reader do what the gesture recogniser only does for fingers. */
export function assistiveProps({ role, state, press }: Reach): ViewProps {
  const props = {
    accessibilityRole: role,
    'aria-busy': state?.busy,
    'aria-checked': state?.checked,
    'aria-expanded': state?.expanded,
    // The browser keeps taps from a disabled button, and some of ours still have something to say.
    'aria-disabled': state?.disabled && !press,
    // A button that is chosen counts as pressed; only tabs, options and the like can be selected.
    [role === 'button' ? 'aria-pressed' : 'aria-selected']: state?.selected || undefined,
    focusable: press !== undefined,
    onClick: (event: MouseEvent) => {
      event.stopPropagation();
      // A tap ends in a click as well, but in a counted one.
      if (event.detail === 0) press?.();
    },
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
      // The browser makes a click of Enter and the space bar for its own buttons, not for our tabs and checkboxes.
      if ((event.key !== 'Enter' && event.key !== ' ') || event.currentTarget.tagName === 'BUTTON') return;
      if (event.target !== event.currentTarget) return;
      event.preventDefault();
      press?.();
    },
  };
  return props as unknown as ViewProps;
}
