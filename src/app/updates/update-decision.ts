import type { OtaState } from './ota-update';
import type { UpdateStatus } from './policy/update-config';
import type { RestartSource, RestartState } from './restart/restart';

export const CARD_IN_FLIGHT_REASON = 'Prima chiudi il pagamento con carta in corso.';

type Download = Extract<OtaState, { kind: 'downloading' | 'failed' }>;

export type UpdateDecision =
  /** The app can't go on without it; `download` is null once everything for it is here. */
  | { kind: 'mandatory'; source: RestartSource; download: Download | null }
  /** The same, once nobody is paying by card any more. */
  | { kind: 'deferred' }
  /** The user chooses the moment, unless there is a reason against it. */
  | { kind: 'chip'; source: RestartSource; holdReason: string | null }
  | { kind: 'silent' };

/** A build that may not be used any more comes first, then scripts that mend something important. */
export function decideUnified(status: UpdateStatus, ota: OtaState, isCardInFlight: boolean): UpdateDecision {
  const mandatory = mandatoryUpdate(status, ota);
  if (mandatory) return isCardInFlight ? { kind: 'deferred' } : mandatory;
  const holdReason = isCardInFlight ? CARD_IN_FLIGHT_REASON : null;
  if (status === 'optional') return { kind: 'chip', source: 'native', holdReason };
  return ota.kind === 'ready' ? { kind: 'chip', source: 'ota', holdReason } : { kind: 'silent' };
}

function mandatoryUpdate(status: UpdateStatus, ota: OtaState): UpdateDecision | null {
  if (status === 'required') return { kind: 'mandatory', source: 'native', download: null };
  if (ota.kind === 'none' || !ota.mandatory) return null;
  return { kind: 'mandatory', source: 'ota', download: ota.kind === 'ready' ? null : ota };
}

export interface UpdateDialogModel {
  /** Off for a restart that the user asked for. */
  mandatory: boolean;
  source: RestartSource;
  status: RestartState | Download;
}

/** A restart that the user asked for shows only while it has something to say. */
const TELLING: ReadonlySet<RestartState['kind']> = new Set(['sending', 'offline', 'restarting', 'reload-failed']);

export function describeDialog(decision: UpdateDecision, restart: RestartState): UpdateDialogModel | null {
  if (decision.kind === 'mandatory') {
    return { mandatory: true, source: decision.source, status: decision.download ?? restart };
  }
  // Whoever is paying by card needs the screen.
  const isHeld = decision.kind === 'deferred' || (decision.kind === 'chip' && decision.holdReason !== null);
  if (isHeld || !TELLING.has(restart.kind)) return null;
  return { mandatory: false, source: 'ota', status: restart };
}
