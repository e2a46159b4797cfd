import { useSyncExternalStore } from 'react';
import { focusedLeaf } from '../routes/nav-state';
import { ROUTES, type RouteFacts } from '../routes/routes';
import { posNavigationRef } from './pos-navigation-ref';
import type { BarOptions } from './use-pos-navigation';

function subscribe(changed: () => void): () => void {
  const stops = [posNavigationRef.addListener('state', changed), posNavigationRef.addListener('options', changed)];
  return () => stops.forEach((stop) => stop());
}

const frontPage = () => (posNavigationRef.isReady() ? focusedLeaf(posNavigationRef.getRootState()) : 'Home');

/** Home while nothing was drawn yet. */
export const useFrontPage = () => useSyncExternalStore(subscribe, frontPage);

const STARTING: RouteFacts = { kind: 'primary', voice: null, title: '' };
const frontRoute = () => (posNavigationRef.isReady() ? ROUTES[frontPage()] : STARTING);

/** The facts of the route in front. */
export const useFrontRoute = (): RouteFacts => useSyncExternalStore(subscribe, frontRoute);

const NONE: BarOptions = {};
const frontOptions = () => ((posNavigationRef.isReady() && posNavigationRef.getCurrentOptions()) || NONE) as BarOptions;

/** What the screen in front asks of the app bar. */
export const useFrontOptions = () => useSyncExternalStore(subscribe, frontOptions);
