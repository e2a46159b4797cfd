import type { Foreground } from './foreground';

/** A process has no front to leave. */
export const foreground: Foreground = {
  isActive: () => true,
  onChange: () => () => {},
};
