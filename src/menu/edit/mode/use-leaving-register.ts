import { useNavigation, useRoute, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { useObserved } from '../../../ui/kit/observed';
import { useLeaveGuard } from '../../../ui/navigation/leave-guard';
import { catalogEditDraft, hasUnsavedCatalogEdit } from '../access/edit-draft';
import type { Guard } from './use-unsaved-guard';

/** Whoever leaves the register ends the change of its menu, and is asked about what isn't saved. */
export function useLeavingRegister(guard: Guard, end: () => void): void {
  useLeaveGuard(useObserved(catalogEditDraft)?.dirty === true, guard);

  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { key, name, params } = useRoute();
  const latest = useRef({ guard, end });
  useLayoutEffect(() => {
    latest.current = { guard, end };
  });
  // The floor plan takes the place of the register without removing it: there is nothing to hold, only a way back.
  useEffect(
    () =>
      navigation.addListener('blur', () => {
        const { routes, index } = navigation.getState();
        if (routes[index]!.key === key) return;
        if (!hasUnsavedCatalogEdit()) return latest.current.end();
        navigation.navigate(name, params);
        latest.current.guard(() => {
          latest.current.end();
          navigation.goBack();
        });
      }),
    [navigation, key, name, params],
  );
}
