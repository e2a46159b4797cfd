import type { Cloud } from '../cloud/cloud';
import { openLinks } from '../cloud/orders/receipts/digital-copy';
import type { Dice } from './dice';
import { MACHINES, type Machine, type Make } from './fiscal/machines';
import { HOUSE } from './people/menu';

/** The first till is the house's hub; the bar has a fiscal printer of its own. */
export const TILLS = [
  { name: 'sala', terminalId: 'porto-cassa-1', userId: 'marta', manager: null },
  { name: 'bar', terminalId: 'porto-cassa-2', userId: 'marta', manager: null },
  { name: 'veranda', terminalId: 'porto-cassa-3', userId: 'luca', manager: 'marta' },
] as const;

const [, BAR, VERANDA] = TILLS;

const SHARED_PRINTER = 'porto-rt';
const BAR_PRINTER = 'porto-rt-bar';

const ON_THE_NETWORK: readonly Make[] = ['epson', 'custom', 'ditron'];

/** Two makes, so that no two printers have the same number. */
export const startMachines = (dice: Dice, now: () => number): Promise<Machine[]> =>
  Promise.all(
    dice
      .shuffled(ON_THE_NETWORK)
      .slice(0, 2)
      .map((make) => MACHINES[make]({ now })),
  );

export const machineOf =
  ([shared, ofBar]: readonly Machine[]) =>
  (printerId: string | null) =>
    (printerId === BAR_PRINTER ? ofBar : shared)!;

/** Sets up what stands in the house, as the back office would. */
export function furnish(cloud: Cloud, machines: readonly Machine[]): Cloud {
  const { fiscalPrinters, terminals, terminalRoutes } = cloud.state;
  const bar = terminals.get(BAR.terminalId)!;
  terminals.put({ ...bar, id: VERANDA.terminalId, name: 'Cassa veranda', code: 'C3' });
  for (const route of terminalRoutes.where('terminalId', bar.id)) {
    terminalRoutes.put({ ...route, id: route.id.replace(bar.id, VERANDA.terminalId), terminalId: VERANDA.terminalId });
  }
  // Somebody keys the amount on the card terminal.
  for (const terminal of terminals.where('locationId', HOUSE)) {
    terminals.put({ ...terminal, posId: null, cardCloudDevice: null });
  }
  const [shared, ofBar] = machines;
  const printer = fiscalPrinters.get(SHARED_PRINTER)!;
  fiscalPrinters.put({ ...printer, ...shared!.record });
  fiscalPrinters.put({ ...printer, id: BAR_PRINTER, name: 'RT bar', ...ofBar!.record, terminalId: bar.id });
  openLinks(cloud, (url) => machines.map(({ documentAt }) => documentAt(url)).find(Boolean) ?? null);
  return cloud;
}
