import { getIpAddressAsync } from 'expo-network';
import { NativeModules } from 'react-native';
import type { LanDiscovery, LanPlace } from './discovery';

/** The app's own module (dev/android). */
const native = NativeModules.Neighbours as {
  publish(type: string, name: string, port: number): Promise<void>;
  unpublish(): void;
  resolve(type: string, name: string, limitMs: number): Promise<LanPlace | null>;
};

const IPV4 = /^\d+\.\d+\.\d+\.\d+$/;

export const lanDiscovery: LanDiscovery = {
  publish: async ({ type, name }, port) => native.publish(type, name, port),
  unpublish: async () => void native.unpublish(),
  resolve: async ({ type, name }, limitMs) => native.resolve(type, name, limitMs),
  async localIpv4() {
    const address = await getIpAddressAsync();
    return IPV4.test(address) && address !== '0.0.0.0' ? address : null;
  },
};
