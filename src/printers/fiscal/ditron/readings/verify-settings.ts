import { messageOf } from '../../../../domain/message-of';
import type { ConfigResult, SettingsVerdict } from '../../readings/configuration';
import type { WecLine } from '../wire/wec-line';
import { readEreceiptSetting } from './ereceipt-setting';

/** Whether the printer makes digital receipts as configured. One that was switched to paper is switched back. */
export async function verifySettings(line: WecLine, switchOn: () => Promise<ConfigResult>): Promise<SettingsVerdict> {
  const setting = await readEreceiptSetting(line).catch(messageOf);
  if (typeof setting === 'string') return { status: 'unread', detail: setting };
  const { enabled, answer } = setting;
  if (enabled === null) return { status: 'unread', detail: `DI 93 non leggibile («${answer}»)` };
  if (enabled === line.config.ereceiptEnabled) return { status: 'in_sync' };
  return enabled
    ? { status: 'kept', setting: 'ereceipt' }
    : { status: 'diverged', setting: 'ereceipt', reapplied: await switchOn() };
}
