import { keyStore } from '../platform/key-store';
import { newId } from '../platform/random/new-id';

const SERVICE = 'pos-device-token';

let reading: Promise<string> | null = null;

/**
 * The id that names this device to the cloud, made on first use. At the first start several ask at once, and must not
 * end up with an id each: a till claimed under an id that wasn't kept would count as taken by another device.
 */
export function getOrCreateDeviceToken(): Promise<string> {
  reading ??= readOrCreate().finally(() => {
    reading = null;
  });
  return reading;
}

/** The next `getOrCreateDeviceToken` makes a new id. */
export async function resetDeviceToken(): Promise<void> {
  await reading?.catch(() => {});
  await keyStore.delete(SERVICE);
}

async function readOrCreate(): Promise<string> {
  const kept = await keyStore.get(SERVICE);
  if (kept) return kept;
  const made = newId();
  await keyStore.set(SERVICE, made);
  return made;
}
