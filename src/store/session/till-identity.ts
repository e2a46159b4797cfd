import { readTerminals } from '../catalogue/readers/tills';
import type { LocalDb } from '../local-db';
import { readOperatorName } from '../settings/operator';
import { readSessionMemory } from './session-memory';

/** The saved session as the screens around it show it. */
export interface TillIdentity {
  locationId: string | null;
  handheld: boolean;
  operatorName: string | null;
  /** On a handheld the name of its mother till. */
  terminalName: string;
  locationName: string;
  businessName: string;
}

type Named = { id: string; name: string };

const nameOf = (known: readonly Named[], id: string | null) => known.find((one) => one.id === id)?.name;

export function readTillIdentity(db: LocalDb): TillIdentity {
  const memory = readSessionMemory(db);
  const locationId = memory.savedLocationId;
  const terminals = locationId === null ? [] : readTerminals(db, locationId);
  return {
    locationId,
    handheld: memory.savedMode === 'handheld',
    operatorName: readOperatorName(db),
    terminalName: nameOf(terminals, memory.savedTerminalId) ?? 'Cassa',
    locationName: nameOf(memory.locations, locationId) ?? 'Sede',
    businessName: nameOf(memory.businesses, memory.businessId) ?? '',
  };
}
