import type { KeyStore } from '../../platform/key-store/key-store';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import type { TokenStorage } from './token-storage';

const SERVICE_PREFIX = 'com.brimel.pos.auth.token.';
const RETRY_MS = 1000;
const LONGEST_RETRY_MS = 30_000;
const SETTLED_WITHIN_MS = 10_000;
const LOOK_EVERY_MS = 50;

/**
 * The tokens and the account list, read from memory and written through to the device's key store.
 * Nothing waits for a write: for the rest of the run the memory is what counts.
 */
export class KeychainTokenStorage implements TokenStorage {
  private readonly keyStore: KeyStore;
  private readonly entries = new Map<string, string>();
  private readonly writing = new Set<string>();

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
    void this.write(key);
  }

  remove(key: string): void {
    this.entries.delete(key);
    void this.write(key);
  }

  /** Whoever sells the device waits until the key store has let go of its people; not for one that is broken. */
  async settled(limitMs = SETTLED_WITHIN_MS): Promise<void> {
    for (let waitedMs = 0; this.writing.size > 0 && waitedMs < limitMs; waitedMs += LOOK_EVERY_MS) {
      await pause(LOOK_EVERY_MS);
    }
  }

  /**
   * One write at a time for each key, so that a token that was removed doesn't come back, and until the key store has taken
   * the last one: a refresh token that is spent would lock its person out, and a till sold with its tokens lets others in.
   */
  private async write(key: string): Promise<void> {
    if (this.writing.has(key)) return;
    this.writing.add(key);
    for (let pauseMs = RETRY_MS; ; pauseMs = Math.min(2 * pauseMs, LONGEST_RETRY_MS)) {
      const value = this.entries.get(key);
      try {
        await (value === undefined
          ? this.keyStore.delete(SERVICE_PREFIX + key)
          : this.keyStore.set(SERVICE_PREFIX + key, value));
        if (this.entries.get(key) === value) break;
      } catch (error) {
        log.warn('accessi: archivio sicuro non aggiornato, si riprova', { key, error: String(error) });
        await pause(pauseMs);
      }
    }
    this.writing.delete(key);
  }
}
