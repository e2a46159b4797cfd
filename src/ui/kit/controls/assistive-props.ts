import type { AccessibilityActionEvent, AccessibilityRole, AccessibilityState, ViewProps } from 'react-native';

export type Reach = {
  role?: AccessibilityRole;
  state?: AccessibilityState;
  press?: () => void;
  longPress?: () => void;
};

const PRESS = { name: 'activate' };
const LONG_PRESS = { name: 'longpress' };

/** What lets a keyboard and a screen reader do what the gesture recogniser only does for fingers. */
export function assistiveProps({ role, state, press, longPress }: Reach): ViewProps {
  return {
    accessible: true,
    accessibilityRole: role,
    accessibilityState: state,
    accessibilityActions: [...(press ? [PRESS] : []), ...(longPress ? [LONG_PRESS] : [])],
    onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) =>
      nativeEvent.actionName === LONG_PRESS.name ? longPress?.() : press?.(),
    focusable: press !== undefined,
    onClick: press,
  };
}
