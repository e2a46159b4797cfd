import type { ComponentType } from 'react';
import type { DocumentParams, PosRouteParams, RouteName } from './route-params';

type Here = { locationId: string };

/** What a route's screen gets: the location and the route's parameters, each as a property of its own. */
export type ScreenProps = {
  [Route in Exclude<RouteName, 'Service' | 'Document'>]: Here & NonNullable<PosRouteParams[Route]>;
} & { Document: Here & { document: DocumentParams } };

/**
 * The screen of every route, as src/app puts them together. A route without one can't be reached, and nothing offers
 * to open it.
 */
export type PosScreens = { readonly [Route in keyof ScreenProps]?: ComponentType<ScreenProps[Route]> };
