import { messageOf } from '../../../../domain/message-of';
import type { ConfigResult, SettingsVerdict } from '../../readings/configuration';
import { isAccepted, refusalOf, responseDataOf } from '../answer';
import { directIo } from '../commands';
import { SHORT_BUDGET_MS, type EpsonLine } from '../epson-line';

const unread = (detail: string): SettingsVerdict => ({ status: 'unread', detail });

/** Whether the printer makes digital receipts as configured. One that was switched to paper is switched back. */
export async function verifySettings(line: EpsonLine, switchOn: () => Promise<ConfigResult>): Promise<SettingsVerdict> {
  let answer: string;
  try {
    answer = await line.post(directIo('1333', '01'), SHORT_BUDGET_MS);
  } catch (error) {
    return unread(messageOf(error));
  }
  if (!isAccepted(answer)) return unread(`1333 rifiutato: ${refusalOf(answer)}`);

  const data = responseDataOf(answer) ?? '';
  const [, mode, variant] = /^..(0[012])(0[12])/.exec(data) ?? [];
  if (mode === undefined) {
    return unread(`1333: modo non leggibile («${data}»); risposta: ${answer.slice(0, 200)}`);
  }
  if (!line.config.ereceiptEnabled) {
    return mode === '00' ? { status: 'in_sync' } : { status: 'kept', setting: 'ereceipt' };
  }
  if (mode === '01' && variant === '01') return { status: 'in_sync' };
  return { status: 'diverged', setting: 'ereceipt', reapplied: await switchOn() };
}
