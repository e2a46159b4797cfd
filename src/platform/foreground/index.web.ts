import type { Foreground } from './foreground';

const isActive = () => document.visibilityState === 'visible';

export const foreground: Foreground = {
  isActive,
  onChange(listener) {
    const changed = () => listener(isActive());
    document.addEventListener('visibilitychange', changed);
    return () => document.removeEventListener('visibilitychange', changed);
  },
};
