import type { ComponentType } from 'react';
import type { DocumentParams, PosRouteParams, RouteName } from './route-params';

/** What a route's screen gets: each of the route's parameters as a property of its own. */
export type ScreenProps = {
  [Route in Exclude<RouteName, 'Service' | 'Document'>]: NonNullable<PosRouteParams[Route]>;
} & { Document: { document: DocumentParams } };

/**
 * The screen of every route, as src/app puts them together. A route without one can't be reached, and nothing offers
 * to open it.
 */
export type PosScreens = { readonly [Route in keyof ScreenProps]?: ComponentType<ScreenProps[Route]> };
