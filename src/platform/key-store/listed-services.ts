import type { KeyStore } from './key-store';

const LIST = 'key-store.services';

/**
 * Adds `list` to a store that can't tell what it holds, by keeping the names in a secret of their own.
 * A name is written before its secret and goes after it: a till that dies in between has a name too many, never a
 * secret that nobody finds again.
 */
export function withServiceList(secrets: Omit<KeyStore, 'list'>): KeyStore {
  const services = async () => JSON.parse((await secrets.get(LIST)) ?? '[]') as string[];

  // One change at a time, or two at once would each lose the other's name.
  let lastChange = Promise.resolve();
  function change(next: (names: string[]) => string[]): Promise<void> {
    const apply = async () => {
      const names = await services();
      const changed = next(names);
      if (changed.length !== names.length) await secrets.set(LIST, JSON.stringify(changed));
    };
    return (lastChange = lastChange.then(apply, apply));
  }

  return {
    get: secrets.get,
    async set(service, value) {
      await change((names) => (names.includes(service) ? names : [...names, service]));
      await secrets.set(service, value);
    },
    async delete(service) {
      await secrets.delete(service);
      await change((names) => names.filter((name) => name !== service));
    },
    async list(prefix) {
      return (await services()).filter((service) => service.startsWith(prefix));
    },
  };
}
