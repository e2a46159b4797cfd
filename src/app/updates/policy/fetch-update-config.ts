import { env } from '../../../accounts/session/env';
import { log } from '../../../platform/log';
import { houseNow } from '../../../store/server-clock';
import { parseUpdateConfig, type UpdateConfig } from './update-config';

const UPDATE_CONFIG_URL = `${env.assetsUrl}/pos/app-update-config.json`;
const CONFIG_FETCH_TIMEOUT_MS = 6000;

/** Null when there is no answer, or none to go by. */
export async function fetchUpdateConfig(url = UPDATE_CONFIG_URL): Promise<UpdateConfig | null> {
  try {
    // The time keeps every cache on the way from answering.
    const response = await fetch(`${url}?t=${houseNow().getTime()}`, {
      signal: AbortSignal.timeout(CONFIG_FETCH_TIMEOUT_MS),
    });
    if (!response.ok) {
      log.warn('[update] configurazione non servita', url, response.status);
      return null;
    }
    const config = parseUpdateConfig(await response.json());
    if (!config) log.warn('[update] configurazione malformata o incoerente', url);
    return config;
  } catch (error) {
    log.warn('[update] configurazione irraggiungibile', url, error);
    return null;
  }
}
