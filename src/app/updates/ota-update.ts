import { log } from '../../platform/log';
import type { OtaClient } from '../../platform/updates/ota-client';
import { Observed } from '../../platform/observed';

export type OtaState =
  | { kind: 'none' }
  /** `progress` goes from 0 to 1, and is null until the service tells. */
  | { kind: 'downloading'; mandatory: boolean; progress: number | null }
  | { kind: 'failed'; mandatory: boolean }
  /** Waits for a restart. */
  | { kind: 'ready'; mandatory: boolean };

/** Newer scripts of the app, on their way to this device. */
export class OtaUpdate {
  readonly state = new Observed<OtaState>({ kind: 'none' });
  private readonly client: OtaClient;
  private isChecking = false;

  constructor(client: OtaClient) {
    this.client = client;
  }

  async check(): Promise<void> {
    const found = this.state.get();
    if (this.isChecking || (found.kind === 'ready' && found.mandatory)) return;
    this.isChecking = true;
    try {
      const update = await this.client.checkForUpdate();
      if (update) {
        if (found.kind !== 'ready' || update.mandatory) await this.download(update.mandatory);
      } else if (found.kind === 'failed') this.state.set({ kind: 'none' });
    } catch (error) {
      log.warn('[update] controllo OTA non riuscito', error);
    } finally {
      this.isChecking = false;
    }
  }

  private async download(mandatory: boolean): Promise<void> {
    const tell = (progress: number | null) => this.state.set({ kind: 'downloading', mandatory, progress });
    tell(null);
    const stopListening = this.client.onDownloadProgress?.((fraction) => tell(Math.min(Math.max(fraction, 0), 1)));
    try {
      const update = await this.client.fetchUpdate();
      this.state.set({ kind: 'ready', mandatory: mandatory || update.mandatory });
    } catch (error) {
      log.warn('[update] scaricamento OTA non riuscito', error);
      this.state.set({ kind: 'failed', mandatory });
    } finally {
      stopListening?.();
    }
  }
}
