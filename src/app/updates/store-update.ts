import { deviceInfo } from '../../api/device-info';
import { Observed } from '../../platform/observed';
import { fetchUpdateConfig } from './policy/fetch-update-config';
import { openUpdateUrl, type UpdateOpenOutcome } from './policy/open-update-url';
import { resolveUpdateStatus, type UpdateStatus } from './policy/update-config';
import { resolveUpdateRoute, type UpdateRoute } from './policy/update-route';

interface StoreUpdateState {
  status: UpdateStatus;
  /** What came of the last time somebody went to install the new build. */
  outcome: UpdateOpenOutcome | null;
}

/** Whether a newer build of the app is to be installed on this device, and the way to it. */
export class StoreUpdate {
  readonly state = new Observed<StoreUpdateState>({ status: 'up_to_date', outcome: null });
  private readonly installed = deviceInfo.installedVersionCode();
  private readonly device = Promise.all([deviceInfo.manufacturer(), deviceInfo.installer()]);
  private route: UpdateRoute | null = null;

  async check(): Promise<void> {
    const [config, device] = await Promise.all([fetchUpdateConfig(), this.device]);
    // Without an answer, the one before still holds.
    if (!config) return;
    this.route = resolveUpdateRoute(config, ...device);
    this.state.patch({ status: resolveUpdateStatus(config, this.installed, this.route.source) });
  }

  async open(): Promise<void> {
    if (this.route) this.state.patch({ outcome: await openUpdateUrl(this.route) });
  }
}
