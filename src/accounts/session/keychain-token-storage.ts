import type { KeyStore } from '../../platform/key-store/key-store';
import { log } from '../../platform/log';
import type { TokenStorage } from './token-storage';

const SERVICE_PREFIX = 'com.brimel.pos.auth.token.';

/**
 * The tokens and the account list, read from memory and written through to the device's key store.
 * Nothing waits for a write: for the rest of the run the memory is what counts.
 */
export class KeychainTokenStorage implements TokenStorage {
  private readonly keyStore: KeyStore;
  private readonly entries = new Map<string, string>();
  private readonly writes = new Map<string, Promise<void>>();

  constructor(keyStore: KeyStore) {
    this.keyStore = keyStore;
  }

  async hydrate(): Promise<void> {
    const services = await this.keyStore.list(SERVICE_PREFIX);
    const secrets = await Promise.all(services.map((service) => this.keyStore.get(service)));
    services.forEach((service, i) => {
      const secret = secrets[i];
      if (secret) this.entries.set(service.slice(SERVICE_PREFIX.length), secret);
    });
  }

  get(key: string): string | null {
    return this.entries.get(key) ?? null;
  }

  set(key: string, value: string): void {
    this.entries.set(key, value);
    this.write(key, (service) => this.keyStore.set(service, value));
  }

  remove(key: string): void {
    this.entries.delete(key);
    this.write(key, (service) => this.keyStore.delete(service));
  }

  /** One after the other for each key: a token that was removed must not come back because its write took longer. */
  private write(key: string, change: (service: string) => Promise<void>): void {
    const done = (this.writes.get(key) ?? Promise.resolve())
      .then(() => change(SERVICE_PREFIX + key))
      .catch((error: unknown) => log.warn('accessi: archivio sicuro non aggiornato', { key, error: String(error) }));
    this.writes.set(key, done);
  }
}
