import type { KeyboardEvent, MouseEvent, TouchEvent } from 'react';
import type { ViewProps } from 'react-native';
import type { Reach } from './assistive-props';

/** What lets a keyboard and a screen reader do what the gesture recogniser only does for fingers. */
export function assistiveProps({ role, state, press }: Reach): ViewProps {
  const props = {
    // To the browser a role with a blank after it is the same role, but react-native-web makes a <button> of the bare
    // word: one that may hold no other button, and that swallows the taps of a control which is off.
    accessibilityRole: role === 'button' ? 'button ' : role,
    'aria-busy': state?.busy,
    'aria-checked': state?.checked,
    'aria-expanded': state?.expanded,
    'aria-disabled': state?.disabled,
    // A button that is chosen counts as pressed; only tabs, options and the like can be selected.
    [role === 'button' ? 'aria-pressed' : 'aria-selected']: state?.selected || undefined,
    focusable: press !== undefined,
    onClick: (event: MouseEvent) => {
      event.stopPropagation();
      // A tap ends in a click as well, but in a counted one.
      if (event.detail === 0) press?.();
    },
    // The click that a browser makes of a finger's tap comes late: it would fall on whatever the tap has brought up, and
    // close the side menu as soon as it opens.
    onTouchEnd: (event: TouchEvent) => {
      if (press && event.cancelable) event.preventDefault();
    },
    // The recogniser hears Enter and the space bar itself; the page must not scroll for them.
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key === ' ' && event.target === event.currentTarget) event.preventDefault();
    },
  };
  return props as unknown as ViewProps;
}
