import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { PAYMENT_WRITE_PERMISSION } from '../../src/accounts/bar/device-mode';
import { syncCatalog } from '../../src/store/catalogue/download/sync-catalog';
import { syncDeliveryZones } from '../../src/store/catalogue/syncs/sync-lists';
import { syncTerminalRouting } from '../../src/store/catalogue/syncs/sync-terminal-routing';
import { openTillDb } from '../../src/store/db/open-till';
import { writeActivePermissions } from '../../src/store/permissions/active-permissions';
import { writeSessionChoice, writeTerminalClaimLost } from '../../src/store/settings/session-choice';
import { createCloud } from '../cloud/cloud';
import { osteria } from '../cloud/demo/osteria';
import { executorAs } from '../cloud/executor-as';
import { furnish, spareOf, TILLS, type FiscalCorner } from './house';
import { HOUSE } from './people/menu';

/** Every till begins its first day with the menu on it. */
export async function makeTillFiles(directory: string, fiscal: FiscalCorner, seed: number): Promise<void> {
  const marta = executorAs(furnish(createCloud(osteria()), fiscal), 'marta');
  const [first, ...others] = TILLS.map(({ name }) => join(directory, name));
  const open = (name: string) => {
    const db = openTillDb(name, directory);
    db.exec('PRAGMA synchronous = OFF');
    return db;
  };
  const db = open(TILLS[0].name);
  await syncCatalog(marta, db, HOUSE);
  await syncDeliveryZones(marta, db, HOUSE);
  db.close();
  for (const other of others) copyFileSync(first!, other);
  for (const { name, terminalId } of TILLS) {
    const till = open(name);
    writeSessionChoice(till, { locationId: HOUSE, terminalId, menuId: 'menu' });
    writeActivePermissions(till, HOUSE, [PAYMENT_WRITE_PERMISSION], new Date().toISOString());
    await syncTerminalRouting(marta, till, HOUSE, terminalId);
    till.close();
  }
  const { name, terminalId } = spareOf(seed);
  copyFileSync(join(directory, TILLS.find((till) => till.terminalId === terminalId)!.name), join(directory, name));
  const spare = open(name);
  writeTerminalClaimLost(spare, true);
  spare.close();
}
