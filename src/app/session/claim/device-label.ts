import { deviceFacts } from '../../../platform/device-facts';
import type { DeviceFacts } from '../../../platform/device-facts/device-facts';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import type { LocalDb } from '../../../store/local-db';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../../store/settings/settings';

/** What the other devices call this one. It is made once: a device mustn't change its name after an update. */
export function localDeviceLabel(db: LocalDb): string {
  const stored = readSetting(db, SETTING_KEYS.deviceLabel);
  if (stored?.trim()) return stored;
  const label = deviceLabelOf(deviceFacts);
  void onceDiskIsWell(() => writeSetting(db, SETTING_KEYS.deviceLabel, label));
  return label;
}

export function deviceLabelOf(facts: Pick<DeviceFacts, 'manufacturer' | 'brand' | 'model'>): string {
  const maker = facts.manufacturer?.trim() || facts.brand?.trim() || '';
  const model = facts.model?.trim() ?? '';
  if (!model) return maker || 'Android';
  return model.toLowerCase().startsWith(maker.toLowerCase()) ? model : `${maker} ${model}`;
}
