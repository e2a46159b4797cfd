import type { SerialLink } from '../transports/serial-link';
import { CustomSerialAdapter } from './custom-serial/custom-serial-adapter';
import { CustomAdapter } from './custom/custom-adapter';
import { DitronAdapter } from './ditron/ditron-adapter';
import { EpsonAdapter } from './epson/epson-adapter';
import type { FiscalAdapter } from './fiscal-adapter';
import type { FiscalConnection, FiscalVendor } from './printer-config';

type CreateAdapter = (createSerialLink: () => SerialLink) => FiscalAdapter;

const DRIVERS: Record<FiscalConnection, Partial<Record<FiscalVendor, CreateAdapter>>> = {
  network: {
    custom: () => new CustomAdapter(),
    ditron: () => new DitronAdapter(),
    epson: () => new EpsonAdapter(),
  },
  internal: { custom: (createSerialLink) => new CustomSerialAdapter(createSerialLink()) },
};

/** A new driver for one conversation. Fails for a printer that this build has no driver for. */
export function createFiscalAdapter(
  vendor: FiscalVendor,
  connection: FiscalConnection,
  createSerialLink: () => SerialLink,
): FiscalAdapter {
  const create = DRIVERS[connection][vendor];
  if (!create) throw new Error(`questa cassa non ha un driver per le RT ${vendor} (${connection})`);
  return create(createSerialLink);
}
