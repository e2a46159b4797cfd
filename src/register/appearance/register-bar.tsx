import { useLayoutEffect } from 'react';
import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { setBarContext, usePosNavigation } from '../../ui/navigation/use-pos-navigation';

export interface RegisterBarProps {
  /** Where the order is. */
  title: string;
  people?: number;
  floorName?: string | null;
  number?: string;
  /** Nothing about the order leaves until somebody sees to it. */
  wedged?: boolean;
  onHeadingPress?: () => void;
}

export const registerBarTitle = (title: string, number?: string, wedged = false): string =>
  `${wedged ? '● ' : ''}${title}${number ? ` · ${number}` : ''}`;

export const registerBarContext = (people: number, floorName: string | null): string =>
  joined(' · ', people > 0 && counted(people, 'coperto', 'coperti'), floorName);

/** Draws nothing itself: it tells the app bar what the register shows. */
export function RegisterBar({ people = 0, floorName = null, onHeadingPress, ...heading }: RegisterBarProps): null {
  const navigation = usePosNavigation();
  const title = registerBarTitle(heading.title, heading.number, heading.wedged);
  const context = registerBarContext(people, floorName);
  useLayoutEffect(() => {
    setBarContext(navigation, title, context, onHeadingPress);
  }, [navigation, title, context, onHeadingPress]);
  return null;
}
