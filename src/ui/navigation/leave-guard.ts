import { useNavigation, usePreventRemove } from '@react-navigation/native';

/**
 * While `unsaved`, the calling screen can't be left: not by the app bar, the back button, the side menu or its own
 * `goBack`. Each attempt is handed to `onHeld` as an action that carries it out, now, later or never.
 */
export function useLeaveGuard(unsaved: boolean, onHeld: (leave: () => void) => void): void {
  const navigation = useNavigation();
  usePreventRemove(unsaved, ({ data }) => onHeld(() => navigation.dispatch(data.action)));
}
