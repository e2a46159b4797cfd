import type { LocationHub } from '../../../store/catalogue/records';

/** What choosing another till asks for; null for the till that the device already was. */
export function sessionChangeGesture(choice: {
  sameAsSaved: boolean;
  handheld: boolean;
  terminalId: string;
  fiscalHubTerminalId: string | null;
}): 'changeTill' | 'transferHub' | null {
  if (choice.sameAsSaved) return null;
  return !choice.handheld && choice.terminalId === choice.fiscalHubTerminalId ? 'transferHub' : 'changeTill';
}

/** Such a till only prints for the others: it sells nothing, and needs no menu. */
export const isHubOnlyTill = (choice: {
  handheld: boolean;
  terminalId: string | null;
  hub: Pick<LocationHub, 'fiscalHubOnly' | 'fiscalHubTerminalId'> | null;
}): boolean =>
  !choice.handheld &&
  choice.terminalId !== null &&
  choice.hub?.fiscalHubOnly === true &&
  choice.hub.fiscalHubTerminalId === choice.terminalId;

type HubRoles = Pick<LocationHub, 'fiscalHubTerminalId' | 'orderTicketHubTerminalId'>;

const ROLES = ['fiscalHubTerminalId', 'orderTicketHubTerminalId'] as const satisfies (keyof HubRoles)[];

/** The till that took a hub role from this one between two downloads of the catalogue. */
export function hubMovedAway(of: {
  before: HubRoles | null;
  after: HubRoles | null;
  terminalId: string | null;
}): string | null {
  const { before, after, terminalId } = of;
  if (!before || !after || terminalId === null) return null;
  const moved = ROLES.find((role) => before[role] === terminalId && after[role] && after[role] !== terminalId);
  return moved ? after[moved] : null;
}

/** The first other till that holds a hub role. */
export const otherHubTerminalId = (hub: HubRoles | null, terminalId: string): string | null =>
  ROLES.map((role) => hub?.[role] ?? null).find((holder) => holder !== null && holder !== terminalId) ?? null;
