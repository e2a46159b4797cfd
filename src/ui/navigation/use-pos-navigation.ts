import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';
import type { PosRouteParams } from '../routes/route-params';

/** How a screen steers the app bar while it is in front. Undefined takes an option back. */
export interface BarOptions {
  title?: string;
  /** The line beside or under the title; places of the side menu show where the till is instead. */
  barContext?: string;
  /** Makes the heading a button. */
  barOnHeadingPress?: () => void;
  /** The screen's own controls in the bar. */
  headerRight?: (place: { canGoBack: boolean }) => ReactNode;
}

type PosScreenNavigation = Omit<NativeStackNavigationProp<PosRouteParams>, 'setOptions'> & {
  setOptions(options: BarOptions): void;
};

/** The navigation of the calling screen. A route that its own navigator doesn't hold is opened by the one that does. */
export const usePosNavigation = () => useNavigation() as unknown as PosScreenNavigation;

export function setBarContext(
  navigation: Pick<PosScreenNavigation, 'setOptions'>,
  title?: string,
  barContext?: string,
  barOnHeadingPress?: () => void,
): void {
  navigation.setOptions({ title, barContext, barOnHeadingPress });
}
