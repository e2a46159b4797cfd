import type { KeyStore } from './key-store';

/** Lives as long as the process: nothing that a test or a benchmark signs in with is left on the machine. */
export function memoryKeyStore(): KeyStore {
  const secrets = new Map<string, string>();
  return {
    get: async (service) => secrets.get(service) ?? null,
    set: async (service, value) => void secrets.set(service, value),
    delete: async (service) => void secrets.delete(service),
    list: async (prefix) => [...secrets.keys()].filter((service) => service.startsWith(prefix)),
  };
}

export const keyStore = memoryKeyStore();
