import { parseJsonList } from '../../domain/json';
import type { LocalDb } from '../local-db';
import { houseInstant } from '../server-clock';
import { tillInstant } from '../till-time';
import { settingKeyFor } from './setting-keys';
import { readSetting, writeSetting } from './settings';

/** A till that drove the location's fiscal printers until this one learned that another does. */
export interface FormerHub {
  terminalId: string;
  /** When this till learned it, in the order of things. */
  at: string;
  /** The same by the house's clock; older versions didn't note it. */
  houseAt?: string;
  /** By its own clock, when it last said that it was the hub, where that is how this till learned it. */
  spokeAt?: number;
}

const keyOf = (locationId: string) => settingKeyFor('formerFiscalHubs', locationId);

export const formerHubs = (db: LocalDb, locationId: string): readonly FormerHub[] =>
  parseJsonList(readSetting(db, keyOf(locationId))) as FormerHub[];

export const formerHub = (db: LocalDb, locationId: string, terminalId: string | null): FormerHub | undefined =>
  formerHubs(db, locationId).find((hub) => hub.terminalId === terminalId);

function write(db: LocalDb, locationId: string, news: Pick<FormerHub, 'terminalId' | 'spokeAt'>): void {
  const others = formerHubs(db, locationId).filter(({ terminalId }) => terminalId !== news.terminalId);
  const hub: FormerHub = { ...news, at: tillInstant(db), houseAt: houseInstant() };
  writeSetting(db, keyOf(locationId), JSON.stringify([...others, hub]));
}

export const noteFormerHub = (db: LocalDb, locationId: string, terminalId: string): void =>
  write(db, locationId, { terminalId });

/** Its last word as the hub still stands: it was that while this till was away, whatever the catalogue says. */
export function noteFormerHubHeard(db: LocalDb, locationId: string, terminalId: string, spokeAt: number): void {
  if (formerHub(db, locationId, terminalId)?.spokeAt === spokeAt) return;
  write(db, locationId, { terminalId, spokeAt });
}
