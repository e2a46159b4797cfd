import { useSyncExternalStore } from 'react';
import { focusedLeaf, menuVoiceOf, type NavState } from '../routes/nav-state';
import { posNavigationRef } from './pos-navigation-ref';
import type { BarOptions } from './use-pos-navigation';

function subscribe(changed: () => void): () => void {
  const stops = [posNavigationRef.addListener('state', changed), posNavigationRef.addListener('options', changed)];
  return () => stops.forEach((stop) => stop());
}

const fromState = <Value>(read: (state: NavState | undefined) => Value) => {
  const current = () => read(posNavigationRef.isReady() ? posNavigationRef.getRootState() : undefined);
  return () => useSyncExternalStore(subscribe, current);
};

export const useFrontRoute = fromState(focusedLeaf);
export const useMenuVoice = fromState(menuVoiceOf);

const NONE: BarOptions = {};
const frontOptions = () => (posNavigationRef.isReady() ? (posNavigationRef.getCurrentOptions() as BarOptions) : NONE);

/** What the screen in front asks of the app bar. */
export const useFrontOptions = () => useSyncExternalStore(subscribe, frontOptions);
