import { addEventListener, fetch } from '@react-native-community/netinfo';
import type { NetInfoState } from '@react-native-community/netinfo';
import type { Network } from './network';

/** Android knows nothing in the first instants; a till that is only guessing tries. */
const connected = (state: NetInfoState) => state.isConnected !== false;

export const network: Network = {
  isConnected: async () => connected(await fetch()),
  onChange: (listener) => addEventListener((state) => listener(connected(state))),
};
