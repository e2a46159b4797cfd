import type { Network } from './network';

export const network: Network = {
  isConnected: async () => navigator.onLine,
  onChange(listener) {
    const changed = () => listener(navigator.onLine);
    addEventListener('online', changed);
    addEventListener('offline', changed);
    return () => {
      removeEventListener('online', changed);
      removeEventListener('offline', changed);
    };
  },
};
