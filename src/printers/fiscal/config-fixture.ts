import type { FiscalPrinterConfig } from './printer-config';

/** A printer on this machine, for tests. */
export const networkPrinter = (
  changes: Partial<FiscalPrinterConfig> & Pick<FiscalPrinterConfig, 'vendor' | 'port'>,
): FiscalPrinterConfig => ({
  id: 'rt',
  name: 'Registratore',
  connection: 'network',
  model: null,
  ip: '127.0.0.1',
  timeoutMs: 3000,
  endpoint: null,
  username: null,
  password: null,
  vatMapping: new Map(),
  defaultVatRateCode: 1,
  ereceiptEnabled: false,
  autoOpenDrawer: false,
  ...changes,
});
