import { isRecord } from '../../../domain/json';

/** Build numbers: the newest one there is, and the oldest one that may still be used. */
interface BuildThresholds {
  currentVersionCode: number;
  minRequiredVersionCode: number;
}

/** The file that says which builds of the app are in use. */
export interface UpdateConfig extends BuildThresholds {
  apkDownloadUrl: string;
  /** A store takes its time to approve a build, so each may have thresholds of its own. */
  stores: { sunmi?: BuildThresholds; play?: BuildThresholds };
}

/** Where a device gets its builds from. */
export type BuildSource = 'play' | 'sunmi' | 'apk';

export type UpdateStatus = 'up_to_date' | 'optional' | 'required';

const isBuildNumber = (value: unknown): value is number => Number.isInteger(value) && (value as number) >= 0;

const areThresholds = (value: unknown): value is BuildThresholds =>
  isRecord(value) &&
  isBuildNumber(value.currentVersionCode) &&
  isBuildNumber(value.minRequiredVersionCode) &&
  value.minRequiredVersionCode <= value.currentVersionCode;

/** One wrong value rejects the file: it could lock tills out in the middle of a service. */
export function parseUpdateConfig(body: unknown): UpdateConfig | null {
  if (!areThresholds(body)) return null;
  const { currentVersionCode, minRequiredVersionCode, apkDownloadUrl, stores = {} } = body as Partial<UpdateConfig>;
  if (typeof apkDownloadUrl !== 'string' || !apkDownloadUrl.startsWith('https://') || !isRecord(stores)) return null;
  const { sunmi, play } = stores;
  if ([sunmi, play].some((own) => own !== undefined && !areThresholds(own))) return null;
  return {
    currentVersionCode: currentVersionCode!,
    minRequiredVersionCode: minRequiredVersionCode!,
    apkDownloadUrl,
    stores: { sunmi, play },
  };
}

export const thresholdsFor = (config: UpdateConfig, source: BuildSource): BuildThresholds =>
  (source !== 'apk' && config.stores[source]) || config;

export function resolveUpdateStatus(config: UpdateConfig, installed: number, source: BuildSource): UpdateStatus {
  const { currentVersionCode, minRequiredVersionCode } = thresholdsFor(config, source);
  if (installed >= currentVersionCode) return 'up_to_date';
  return installed >= minRequiredVersionCode ? 'optional' : 'required';
}
