import type { Network } from './network';

/** Node isn't told of the network; a process always tries. */
export const network: Network = {
  isConnected: async () => true,
  onChange: () => () => {},
};
