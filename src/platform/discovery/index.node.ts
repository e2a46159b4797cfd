import type { LanDiscovery } from './discovery';

/** Node has no word of other devices. Tests hand over the network that they need. */
export const lanDiscovery: LanDiscovery = {
  publish: async () => {},
  unpublish: async () => {},
  resolve: async () => null,
  localIpv4: async () => null,
};
