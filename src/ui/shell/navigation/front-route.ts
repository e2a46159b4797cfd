import { useSyncExternalStore } from 'react';
import { focusedLeaf } from '../routes/nav-state';
import { posNavigationRef } from './pos-navigation-ref';
import type { BarOptions } from './use-pos-navigation';

function subscribe(changed: () => void): () => void {
  const stops = [posNavigationRef.addListener('state', changed), posNavigationRef.addListener('options', changed)];
  return () => stops.forEach((stop) => stop());
}

const frontRoute = () => focusedLeaf(posNavigationRef.isReady() ? posNavigationRef.getRootState() : undefined);

export const useFrontRoute = () => useSyncExternalStore(subscribe, frontRoute);

const NONE: BarOptions = {};
const frontOptions = () => ((posNavigationRef.isReady() && posNavigationRef.getCurrentOptions()) || NONE) as BarOptions;

/** What the screen in front asks of the app bar. */
export const useFrontOptions = () => useSyncExternalStore(subscribe, frontOptions);
