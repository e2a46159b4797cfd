import type { FiscalAdapter } from './fiscal-adapter';
import type { DrivingTill } from './fiscal-make';
import { MAKES } from './makes';
import type { FiscalConnection, FiscalVendor } from './printer-config';

/** A new driver for one conversation. Fails for a printer that this build has no driver for. */
export function createFiscalAdapter(
  vendor: FiscalVendor,
  connection: FiscalConnection,
  till: DrivingTill,
): FiscalAdapter {
  const create = MAKES[vendor].drivers[connection];
  if (!create) throw new Error(`questa cassa non ha un driver per le RT ${vendor} (${connection})`);
  return create(till);
}
