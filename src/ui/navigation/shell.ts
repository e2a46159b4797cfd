import { createContext, use, type ReactNode } from 'react';
import type { PosScreens } from '../routes/pos-screens';
import type { RouteName } from '../routes/route-params';

/** What whoever mounts the navigation hands to everything inside it. */
export interface Shell {
  screens: PosScreens;
  /** The right end of the app bar: alerts, update, synchronisation, account. */
  barStatus?: ReactNode;
  /** For a till that does nothing but print. */
  startOnHub?: boolean;
}

const ShellContext = createContext<Shell>({ screens: {} });

export const ShellProvider = ShellContext.Provider;
export const useShell = (): Shell => use(ShellContext);

/** A route without a screen is offered nowhere. */
export const hasRoute = ({ screens }: Shell, name: RouteName): boolean =>
  name === 'Service' ? Boolean(screens.Floor ?? screens.Register) : Boolean(screens[name]);
