import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';

/** A till as the office knows it. A device may have been another one when it reported something. */
export interface Till {
  locationId: string;
  terminalId: string;
}

/** Null while the device has no till. */
export function currentTill(db: LocalDb): Till | null {
  const locationId = readSelectedLocationId(db);
  const terminalId = readSelectedTerminalId(db);
  return locationId === null || terminalId === null ? null : { locationId, terminalId };
}

const locationOfTill = (db: LocalDb, terminalId: string): string | undefined =>
  db.all<{ locationId: string }>(
    `SELECT location_id AS locationId FROM catalog_entity WHERE kind = 'terminal' AND id = ? LIMIT 1`,
    [terminalId],
  )[0]?.locationId;

/** The device may have moved since: the office of the other location still shows what it reported there. */
export const tillNamed = (db: LocalDb, terminalId: string, { locationId }: Pick<Till, 'locationId'>): Till => ({
  locationId: locationOfTill(db, terminalId) ?? locationId,
  terminalId,
});

const REPORTED = `SELECT reported_terminal_id AS terminalId FROM device_issue WHERE reported_terminal_id NOT NULL`;

/** The till in whose name the issue was reported. */
export function tillOfIssue(db: LocalDb, issueId: string, current: Till): Till {
  const [reported] = db.all<Pick<Till, 'terminalId'>>(`${REPORTED} AND id = ?`, [issueId]);
  return reported ? tillNamed(db, reported.terminalId, current) : current;
}

/** All in whose name there may be something for the office to decide. */
export function tillsReportedAs(db: LocalDb, current: Till): Till[] {
  const decidable = db.all<Pick<Till, 'terminalId'>>(`${REPORTED} AND source IN ('command', 'payment')`);
  const names = new Set([current.terminalId, ...decidable.map(({ terminalId }) => terminalId)]);
  return [...names].map((terminalId) =>
    terminalId === current.terminalId ? current : tillNamed(db, terminalId, current),
  );
}
