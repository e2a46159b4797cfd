import { standstillOf, terminalIdFromClientId, type HubPresenceSample } from '../../links/hub-presence';
import { BLOCKED, PAUSED } from '../../print/texts/standstill-texts';
import { readTerminals } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import type { AlertingHub } from './read-fiscal-alerts';

export interface StandstillAlert {
  id: string;
  label: string;
  text: string;
}

interface Till {
  db: LocalDb;
  locationId: string;
  /** Null where this device doesn't print. */
  hub: Pick<AlertingHub, 'fiscalTrouble' | 'queue'> | null;
  /** What the location's hub last said, on every other till. */
  presence: HubPresenceSample | null;
}

/** Where nothing prints for everybody, on every till that sells: here, and at the hub. */
export function standstillAlerts({ db, locationId, hub, presence }: Till): StandstillAlert[] {
  const own = hub?.fiscalTrouble() ?? null;
  // With the documents that wait for it, the rest is told.
  const isForAll = (own === PAUSED || own === BLOCKED) && hub!.queue.snapshot().fiscal.waiting === 0;
  const there = presence && standstillOf(presence, houseNow().getTime());
  const hubId = presence && terminalIdFromClientId(presence.presence.clientId);
  const name = readTerminals(db, locationId).find(({ id }) => id === hubId)?.name ?? 'hub';
  return [
    ...(isForAll ? [{ id: 'standstill', label: own.label, text: `Su questa cassa ${own.text}.` }] : []),
    ...(there ? [{ id: 'hub-standstill', label: there.label, text: `Sulla cassa «${name}» ${there.text}.` }] : []),
  ];
}
