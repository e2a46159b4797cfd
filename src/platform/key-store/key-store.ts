/**
 * The device's secure store: one secret a service name. What it holds never leaves the device,
 * and outside the app nobody can read it.
 */
export interface KeyStore {
  get(service: string): Promise<string | null>;
  set(service: string, value: string): Promise<void>;
  delete(service: string): Promise<void>;
  /** The services that hold a secret and whose names begin with the prefix. */
  list(prefix: string): Promise<string[]>;
}
