import { messageOf } from '../../../domain/message-of';
import type { FiscalAdapter } from '../fiscal-adapter';
import { printerError, unsupported } from './config-results';
import type { ConfigResult, RtConfigChange } from './configuration';

interface ChangeRules {
  /** Why the make doesn't take this change, before the printer is asked anything. */
  refusalOf(change: RtConfigChange): string | null;
  onClosedDay: ReadonlySet<RtConfigChange['kind']>;
  write(change: RtConfigChange): Promise<ConfigResult>;
}

/** Changes a setting. Never fails: whoever asked, on the other side of the cloud, reads why it didn't work. */
export async function applyChange(
  adapter: Required<Pick<FiscalAdapter, 'afterClosedDay'>>,
  change: RtConfigChange,
  { refusalOf, onClosedDay, write }: ChangeRules,
): Promise<ConfigResult> {
  const refusal = refusalOf(change);
  if (refusal !== null) return unsupported(refusal);
  try {
    return await (onClosedDay.has(change.kind) ? adapter.afterClosedDay(() => write(change)) : write(change));
  } catch (error) {
    return printerError(messageOf(error));
  }
}
