import type { Cloud } from '../cloud/cloud';
import { openLinks } from '../cloud/orders/receipts/digital-copy';
import type { Dice } from './clockwork/dice';
import { MACHINES, type Machine, type Make } from './fiscal/machines';
import { HOUSE } from './people/menu';

/** The first till is the house's hub; the bar has a fiscal printer of its own. */
export const TILLS = [
  { name: 'sala', terminalId: 'porto-cassa-1', userId: 'marta', manager: null },
  { name: 'bar', terminalId: 'porto-cassa-2', userId: 'marta', manager: null },
  { name: 'veranda', terminalId: 'porto-cassa-3', userId: 'luca', manager: 'marta' },
] as const;

const [SALA, BAR, VERANDA] = TILLS;

/**
 * A second tablet for one of the tills, for the day on which the first one breaks: in some houses for the one that the
 * handhelds work for.
 */
export function spareOf(seed: number) {
  const place = seed % 4 === 1 ? SALA : BAR;
  return { ...place, name: `${place.name} di riserva` } as const;
}

const SHARED_PRINTER = 'porto-rt';
const BAR_PRINTER = 'porto-rt-bar';

const ON_THE_NETWORK: readonly Make[] = ['epson', 'custom', 'ditron'];

/** The house's fiscal printers, the shared one first, and whether their days are closed by the hub by itself. */
export interface FiscalCorner {
  machines: readonly Machine[];
  closesItself: boolean;
}

/**
 * The hub closes the days of one make only, and only where it drives all printers. Otherwise the bar has its own, of
 * another make, and somebody closes both.
 */
export async function startMachines(dice: Dice, now: () => number): Promise<FiscalCorner> {
  const closesItself = dice.falls(0.5);
  const { epson } = MACHINES;
  const starting = closesItself
    ? [epson({ now }), epson({ now, serialNumber: '99MEY012346' })]
    : dice
        .shuffled(ON_THE_NETWORK)
        .slice(0, 2)
        .map((make) => MACHINES[make]({ now }));
  return { machines: await Promise.all(starting), closesItself };
}

export const PRINTERS = [SHARED_PRINTER, BAR_PRINTER] as const;

export const machineOf =
  ([shared, ofBar]: readonly Machine[]) =>
  (printerId: string | null) =>
    (printerId === BAR_PRINTER ? ofBar : shared)!;

export const rollsOf =
  (machines: readonly Machine[]) =>
  (printerId: string | null): readonly Machine['memory'][] =>
    (printerId === null ? machines : [machineOf(machines)(printerId)]).map(({ memory }) => memory);

/** By the address at which the tills reach them: their own numbers. Two tills share the first. */
export const CARD_TERMINALS = { 'pos-sala': '12345678', 'pos-bar': '87654321' };

const CARD_TERMINAL_OF: Record<string, keyof typeof CARD_TERMINALS> = {
  'porto-cassa-1': 'pos-sala',
  'porto-cassa-2': 'pos-bar',
  'porto-cassa-3': 'pos-sala',
};

/** Sets up what stands in the house, as the back office would. */
export function furnish(cloud: Cloud, { machines, closesItself }: FiscalCorner): Cloud {
  const { cardTerminals, fiscalPrinters, locationHubs, terminals, terminalRoutes } = cloud.state;
  const bar = terminals.get(BAR.terminalId)!;
  terminals.put({ ...bar, id: VERANDA.terminalId, name: 'Cassa veranda', code: 'C3' });
  for (const route of terminalRoutes.where('terminalId', bar.id)) {
    terminalRoutes.put({ ...route, id: route.id.replace(bar.id, VERANDA.terminalId), terminalId: VERANDA.terminalId });
  }
  const [pos] = cardTerminals.where('locationId', HOUSE);
  for (const terminal of terminals.where('locationId', HOUSE)) {
    const ip = CARD_TERMINAL_OF[terminal.id]!;
    const posId = `pos-${terminal.id}`;
    cardTerminals.put({ ...pos!, id: posId, ip, tid: CARD_TERMINALS[ip] });
    terminals.put({ ...terminal, posId, amountExchangeMode: 'ecr17', cardCloudDevice: null });
  }
  const [shared, ofBar] = machines;
  const printer = fiscalPrinters.get(SHARED_PRINTER)!;
  fiscalPrinters.put({ ...printer, ...shared!.record });
  fiscalPrinters.put({
    ...printer,
    id: BAR_PRINTER,
    name: 'RT bar',
    ...ofBar!.record,
    terminalId: closesItself ? null : bar.id,
  });
  const nightly = { autoZClosureEnabled: closesItself, autoZClosureTime: '23:15' };
  locationHubs.put({ ...locationHubs.get(HOUSE)!, ...nightly });
  openLinks(cloud, (url) => machines.map(({ documentAt }) => documentAt(url)).find(Boolean) ?? null);
  return cloud;
}
