import type { CloudContext } from '../context';
import { demand } from '../identity/access';
import { refusal } from '../refusal';
import { leavePrintJobs } from './leave-print-jobs';
import type { TerminalClaim, TerminalRecord } from './records';

/** A till that its device hasn't used for this long is free for the taking. */
const UNUSED_AFTER_MS = 24 * 60 * 60 * 1000;

const NOTED_EVERY_MS = 60_000;

/** Every call of a till counts as use; a handheld works through its till without holding it. */
export function noteTillInUse({ state, terminalId, deviceId, clock }: CloudContext): void {
  const terminal = deviceId === null && state.terminals.get(terminalId);
  if (!terminal || !terminal.claim) return;
  if (clock.now() - Date.parse(terminal.claim.lastUsedAt) < NOTED_EVERY_MS) return;
  const lastUsedAt = new Date(clock.now()).toISOString();
  state.terminals.put({ ...terminal, claim: { ...terminal.claim, lastUsedAt } });
}

export interface ClaimTerminal {
  locationId: string;
  terminalId: string;
  deviceId: string;
  deviceLabel: string;
  takeOver: boolean;
}

export function terminalAt({ state }: CloudContext, locationId: string, id: string): TerminalRecord {
  const terminal = state.terminals.get(id);
  if (terminal?.locationId !== locationId) throw refusal('NOT_FOUND', 'terminal_not_found');
  return terminal;
}

export const isFiscalHub = ({ state }: CloudContext, { id, locationId }: TerminalRecord): boolean =>
  state.locationHubs.get(locationId)?.fiscalHubTerminalId === id;

/** Tells a device who has the till that it wants. */
export const heldElsewhere = (
  rule: string,
  { deviceLabel, claimedAt, lastUsedAt }: TerminalClaim,
  fiscalHub: boolean,
) => refusal('CONFLICT', rule, { deviceLabel, deviceClaimedAt: claimedAt, lastUsedAt, fiscalHub });

export function claimTerminal(input: ClaimTerminal, context: CloudContext): TerminalRecord {
  const { state, clock } = context;
  const terminal = terminalAt(context, input.locationId, input.terminalId);
  const { claim } = terminal;
  const fiscalHub = isFiscalHub(context, terminal);
  if (claim && claim.deviceId !== input.deviceId) {
    const unused = clock.now() - Date.parse(claim.lastUsedAt) > UNUSED_AFTER_MS;
    if (!input.takeOver && !unused) throw heldElsewhere('terminal_in_use', claim, fiscalHub);
    if (input.takeOver && fiscalHub) demand(context, input.locationId, 'hub.transfer');
  }
  // A device is one till at a time.
  for (const other of state.terminals.where('locationId', input.locationId)) {
    if (other.claim?.deviceId === input.deviceId) state.terminals.put({ ...other, claim: null });
  }
  const at = context.nextInstant();
  const { deviceId, deviceLabel } = input;
  return state.terminals.put({ ...terminal, claim: { deviceId, deviceLabel, claimedAt: at, lastUsedAt: at } });
}

const HUB_FIELDS = { fiscal: 'fiscalHubTerminalId', orderTicket: 'orderTicketHubTerminalId' } as const;
const JOBS = { fiscal: 'payments', orderTicket: 'order-tickets' } as const;

export interface TransferLocationHub {
  locationId: string;
  fromTerminalId: string;
  toTerminalId: string;
  roles: (keyof typeof HUB_FIELDS)[];
}

export function transferLocationHub(input: TransferLocationHub, context: CloudContext): boolean {
  const { state } = context;
  const to = terminalAt(context, input.locationId, input.toTerminalId);
  const from = terminalAt(context, input.locationId, input.fromTerminalId);
  const hub = state.locationHubs.get(input.locationId);
  if (!hub || input.roles.some((role) => hub[HUB_FIELDS[role]] !== from.id)) {
    throw refusal('CONFLICT', 'hub_already_moved');
  }
  state.locationHubs.put({ ...hub, ...Object.fromEntries(input.roles.map((role) => [HUB_FIELDS[role], to.id])) });
  for (const role of input.roles) leavePrintJobs(state, { from: from.id, to: to.id, topic: JOBS[role] });
  // Two tills that both take themselves for the hub would print everything twice.
  state.terminals.put({ ...from, outOfServiceAt: context.nextInstant() });
  state.terminals.put({ ...to, outOfServiceAt: null });
  return true;
}
