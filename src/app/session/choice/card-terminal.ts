import type { CatalogCardTerminal, CatalogTerminal } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { clearSelectedCardTerminalPosId, writeSelectedCardTerminalPosId } from '../../../store/settings/session-choice';

/** The card terminal that a till uses, and who said so. */
export interface CardTerminalChoice {
  terminal: CatalogCardTerminal | null;
  source: 'saved' | 'till' | 'none';
  /** What was chosen on this device is no longer in the catalogue. */
  savedIsGone: boolean;
}

/** The card terminal that the administration gave to the till. */
export const tillCardTerminalPosId = (tills: readonly CatalogTerminal[], tillId: string | null): string | null =>
  tills.find(({ id }) => id === tillId)?.posId ?? null;

export function resolveCardTerminal(
  cardTerminals: readonly CatalogCardTerminal[],
  savedPosId: string | null,
  assignedPosId: string | null,
): CardTerminalChoice {
  const wanted = assignedPosId ?? savedPosId;
  const terminal = cardTerminals.find(({ id }) => id === wanted) ?? null;
  return {
    terminal,
    source: terminal === null ? 'none' : assignedPosId === null ? 'saved' : 'till',
    savedIsGone: terminal === null && assignedPosId === null && savedPosId !== null,
  };
}

export function saveCardTerminalChoice(db: LocalDb, chosenPosId: string, assignedPosId: string | null): void {
  if (chosenPosId === assignedPosId) clearSelectedCardTerminalPosId(db);
  else writeSelectedCardTerminalPosId(db, chosenPosId);
}

/** The card terminal as the session screen shows it: fixed by the administration, or to be chosen on this device. */
export type CardTerminalRow =
  | { kind: 'admin'; label: string; terminal: CatalogCardTerminal | null }
  | { kind: 'device'; choice: CardTerminalChoice };

export function cardTerminalRow(of: {
  till: CatalogTerminal | null;
  cardTerminals: readonly CatalogCardTerminal[];
  savedPosId: string | null;
}): CardTerminalRow {
  const { till, cardTerminals, savedPosId } = of;
  const device = till?.amountExchangeMode === 'cloud' ? till.cardCloudDevice : null;
  if (device) {
    const label = `${device.name} · cloud${device.enabled ? '' : ' · disattivato'}`;
    return { kind: 'admin', label, terminal: null };
  }
  const assignedPosId = till?.posId ?? null;
  if (assignedPosId === null) return { kind: 'device', choice: resolveCardTerminal(cardTerminals, savedPosId, null) };
  const { terminal } = resolveCardTerminal(cardTerminals, savedPosId, assignedPosId);
  const label = terminal ? `${terminal.name} · rete locale` : 'Non trovato fra i terminali della sede';
  return { kind: 'admin', label, terminal };
}
