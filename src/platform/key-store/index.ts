import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';
import { withServiceList } from './listed-services';

/** Encrypted under a key that Android's key store made and never hands out; backups leave the file out. */
export const keyStore = withServiceList({
  get: (service) => getItemAsync(service),
  set: (service, value) => setItemAsync(service, value),
  delete: (service) => deleteItemAsync(service),
});
