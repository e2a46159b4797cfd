import { isRecord } from '../../domain/json';
import { filledText } from '../../domain/json-shape';

/** The device that holds a till, as the cloud's refusal describes it. */
export interface TerminalHolder {
  deviceLabel: string | null;
  claimedAt: string | null;
  lastUsedAt: string | null;
  /** The till it holds is the location's fiscal hub. */
  fiscalHub: boolean;
}

/** The answer to a claim of a till that another device holds. */
export const TERMINAL_IN_USE_RULE = 'terminal_in_use';
/** Another device has claimed the till that this one works as. */
export const TERMINAL_CLAIMED_ELSEWHERE_RULE = 'terminal_claimed_elsewhere';

export class TerminalClaimedElsewhereError extends Error {
  override readonly name = 'TerminalClaimedElsewhereError';
  readonly holder: TerminalHolder;

  constructor(holder: TerminalHolder) {
    super(TERMINAL_CLAIMED_ELSEWHERE_RULE);
    this.holder = holder;
  }
}

/** Who holds the till, when the error is the cloud's refusal by that rule. */
export function terminalHolderOf(error: unknown, rule: string): TerminalHolder | null {
  const extensions = isRecord(error) ? error.extensions : null;
  if (!isRecord(extensions) || extensions.rule !== rule) return null;
  return {
    deviceLabel: filledText(filledText(extensions.deviceLabel)?.trim()),
    claimedAt: filledText(extensions.deviceClaimedAt),
    lastUsedAt: filledText(extensions.lastUsedAt),
    fiscalHub: extensions.fiscalHub === true,
  };
}

export const terminalInUseOf = (error: unknown) => terminalHolderOf(error, TERMINAL_IN_USE_RULE);
