import { ERECEIPT_SETTING } from '../wire/info-commands';
import type { WecLine } from '../wire/wec-line';

const SETTING: Record<string, boolean> = { '0': true, '1': false };

/** Whether the printer makes digital receipts; null when it doesn't say. Fails when it can't be asked. */
export async function readEreceiptSetting(line: WecLine): Promise<{ enabled: boolean | null; answer: string }> {
  const { answers } = await line.read('DI 93', [ERECEIPT_SETTING]);
  const answer = answers[0] ?? '';
  return { enabled: SETTING[answer] ?? null, answer };
}
