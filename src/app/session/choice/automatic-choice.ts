import type { SyncResult } from '../../../store/catalogue/sync-result';
import type { SessionMemory } from '../../../store/session/session-memory';
import type { TillSession } from '../../../store/session/till-session';

/** How the download of the location's catalogue ended; null when there was none. */
export type CatalogueOutcome = Extract<SyncResult['status'], 'applied' | 'refused' | 'failed'> | null;

export type SessionShortcut =
  | { kind: 'ask' }
  | { kind: 'noTill'; locationId: string }
  | { kind: 'till'; session: TillSession };

export interface ShortcutState {
  catalogue: CatalogueOutcome;
  businessCount: number;
  locationIds: readonly string[];
  terminalIds: readonly string[];
  menuIds: readonly string[];
  handheld: boolean;
  /** The card terminal of this device is still to be chosen. */
  cardChoiceOpen: boolean;
  tillUsable: boolean;
}

const ASK: SessionShortcut = { kind: 'ask' };

/** Spares the question where there is only one answer. */
export function sessionShortcut(of: ShortcutState): SessionShortcut {
  const locationId = only(of.locationIds);
  if (of.businessCount !== 1 || locationId === null) return ASK;
  if (!of.tillUsable) return { kind: 'noTill', locationId };
  // Without a fresh catalogue the tills may only not have arrived yet.
  if (of.terminalIds.length === 0) return of.catalogue === 'applied' ? { kind: 'noTill', locationId } : ASK;

  const terminalId = only(of.terminalIds);
  const menuId = only(of.menuIds);
  if (terminalId === null || menuId === null) return ASK;
  if (of.handheld) return { kind: 'till', session: { locationId, terminalId, menuId, handheld: true } };
  return of.cardChoiceOpen ? ASK : { kind: 'till', session: { locationId, terminalId, menuId } };
}

const only = (ids: readonly string[]): string | null => (ids.length === 1 ? ids[0]! : null);

/** A till that was the location's fiscal hub opens again without a question: the others print through it. */
export function hubResumeSession(of: {
  catalogue: CatalogueOutcome;
  memory: Pick<SessionMemory, 'savedMode' | 'savedLocationId' | 'savedTerminalId' | 'savedMenuId'>;
  locationId: string | null;
  fiscalHubTerminalId: string | null;
  terminalIds: readonly string[];
  menuIds: readonly string[];
}): TillSession | null {
  const { savedMode, savedLocationId: locationId, savedTerminalId: terminalId, savedMenuId: menuId } = of.memory;
  if (of.catalogue !== 'applied' || savedMode !== 'till') return null;
  if (locationId === null || locationId !== of.locationId) return null;
  if (terminalId === null || terminalId !== of.fiscalHubTerminalId || !of.terminalIds.includes(terminalId)) return null;
  return menuId !== null && of.menuIds.includes(menuId) ? { locationId, terminalId, menuId } : null;
}
