import { expect, it } from 'vitest';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { resolveFiscalPrinter } from './resolve-printer';

const row = (changes: Partial<CatalogFiscalPrinter>): CatalogFiscalPrinter => ({
  id: 'rt',
  name: 'Banco',
  connectionType: 'network',
  enabled: true,
  priority: 1,
  ip: ' 192.168.1.50 ',
  port: null,
  timeoutMs: null,
  vendor: ' Epson ',
  model: null,
  vatMapping: '{"2200":1}',
  defaultVatRateCode: null,
  restartThreshold: null,
  restartWindow: null,
  counterDecayMinutes: null,
  terminalId: null,
  ereceiptEnabled: null,
  autoOpenDrawer: null,
  httpXmlOptions: null,
  ...changes,
});

it('makes a catalogue row usable', () => {
  const httpXmlOptions = '{"endpoint":"cgi-bin/other","username":" ","password":" segreta "}';
  expect(resolveFiscalPrinter(row({ httpXmlOptions }))).toEqual({
    ok: true,
    config: {
      id: 'rt',
      name: 'Banco',
      vendor: 'epson',
      connection: 'network',
      model: null,
      ip: '192.168.1.50',
      port: null,
      timeoutMs: 10_000,
      endpoint: null,
      username: null,
      password: 'segreta',
      vatMapping: new Map([[2200, 1]]),
      defaultVatRateCode: null,
      ereceiptEnabled: false,
      autoOpenDrawer: false,
    },
  });
  const builtIn = row({ vendor: 'custom', connectionType: 'internal', port: 80, timeoutMs: 0 });
  expect(resolveFiscalPrinter(builtIn)).toMatchObject({ config: { ip: '', port: null, timeoutMs: 0 } });
});

it.each<[Partial<CatalogFiscalPrinter>, string]>([
  [{ vendor: ' ' }, 'Questa stampante non dichiara la marca'],
  [{ vendor: ' Zeta ' }, 'Marca «Zeta» sconosciuta'],
  [{ connectionType: 'internal' }, 'Solo le Custom Fusion'],
  [{ connectionType: 'usb' }, 'collegata via usb'],
  [{ ip: ' ' }, 'non ha un indirizzo di rete'],
  [{ vatMapping: null }, 'La tabella delle aliquote'],
])('says why a row with %o can’t be used', (changes, reason) => {
  expect(resolveFiscalPrinter(row(changes))).toEqual({ ok: false, reason: expect.stringContaining(reason) });
});
