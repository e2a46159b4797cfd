import type { KeyStore } from './key-store';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const KEYS = 'keys';
const SECRETS = 'secrets';

function answered<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/** A write counts once its transaction is through, not when the request was taken. */
function committed(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open('key-store', 1);
  request.onupgradeneeded = () => {
    request.result.createObjectStore(KEYS);
    request.result.createObjectStore(SECRETS);
  };
  return answered(request);
}

/** The browser keeps this key and encrypts with it, but gives its bytes to no script, ours included. */
async function sealingKey(database: IDBDatabase): Promise<CryptoKey> {
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  const transaction = database.transaction(KEYS, 'readwrite');
  const keys = transaction.objectStore(KEYS);
  const kept = (await answered(keys.get('sealing'))) as CryptoKey | undefined;
  if (!kept) keys.put(fresh, 'sealing');
  await committed(transaction);
  return kept ?? fresh;
}

let opened: Promise<{ database: IDBDatabase; key: CryptoKey }> | null = null;

function open() {
  return (opened ??= openDatabase()
    .then(async (database) => ({ database, key: await sealingKey(database) }))
    .catch((error: unknown) => {
      opened = null;
      throw error;
    }));
}

/** A sealed secret opens only under the name it was stored with, so none can be passed off as another's. */
const sealing = (service: string, iv: Uint8Array<ArrayBuffer>) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(service),
});

export const keyStore: KeyStore = {
  async get(service) {
    const { database, key } = await open();
    const sealed = (await answered(database.transaction(SECRETS).objectStore(SECRETS).get(service))) as
      | Sealed
      | undefined;
    if (!sealed) return null;
    return new TextDecoder().decode(await crypto.subtle.decrypt(sealing(service, sealed.iv), key, sealed.data));
  },

  async set(service, value) {
    const { database, key } = await open();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(sealing(service, iv), key, new TextEncoder().encode(value));
    const transaction = database.transaction(SECRETS, 'readwrite');
    transaction.objectStore(SECRETS).put({ iv, data } satisfies Sealed, service);
    await committed(transaction);
  },

  async delete(service) {
    const { database } = await open();
    const transaction = database.transaction(SECRETS, 'readwrite');
    transaction.objectStore(SECRETS).delete(service);
    await committed(transaction);
  },

  async list(prefix) {
    const { database } = await open();
    const services = await answered(database.transaction(SECRETS).objectStore(SECRETS).getAllKeys());
    return services.map(String).filter((service) => service.startsWith(prefix));
  },
};
