/*
 * Builds the departments, printers, tills and other devices of one demo location, all tied
 * together by ids that start with the location's. The network devices share a single address and
 * are told apart by port. Tills come before the routes, which pair every till with every
 * department, and before the hub, which relies on the first till. Nothing is stored here; the
 * caller gets the records back.
 */
import { randomBytes } from 'node:crypto';
import type {
  CardTerminalRecord,
  FiscalPrinterRecord,
  LanKeyRecord,
  LocationHubRecord,
  PrinterRecord,
  TerminalRecord,
  TerminalRouteRecord,
} from '../devices/records';
import type { DepartmentRecord } from '../catalogue/records';

/** Where the devices of a location answer, each on the location's own address. */
const DEVICE_PORTS = { cucina: 9101, pizzeria: 9102, bar: 9103, fiscal: 9104, card: 9105 };

const KITCHENS = { cucina: 'Cucina', pizzeria: 'Pizzeria', bar: 'Bar' } as const;
/**
 * The keys become the departments' system types, which the routing below uses to tell copies from
 * kitchens.
 */
const COPIES = { prebill: 'Preconto', receipt_copy: 'Copia scontrino', invoice_copy: 'Copia fattura' } as const;

/** A till without a card terminal on the local network. */
const THROUGH_CLOUD = {
  posId: null,
  amountExchangeMode: 'cloud',
  cardCloudDevice: { id: 'pos-cloud', name: 'POS sala', enabled: true },
} as const;

/**
 * Needs at least one till, because the hub record reads the id of the first.
 */
export function devicesOf(locationId: string, tills: readonly string[], address: string) {
  const idOf = (name: string) => `${locationId}-${name}`;
  const kitchens = Object.keys(KITCHENS) as (keyof typeof KITCHENS)[];
  const copies = Object.keys(COPIES) as (keyof typeof COPIES)[];

  const departments: DepartmentRecord[] = [
    ...kitchens.map((key) => ({ id: idOf(key), locationId, name: KITCHENS[key], systemType: null })),
    ...copies.map((key) => ({ id: idOf(key), locationId, name: COPIES[key], systemType: key })),
  ];
  const printers: PrinterRecord[] = kitchens.map((key) => ({
    id: idOf(`stampante-${key}`),
    locationId,
    name: `Stampante ${KITCHENS[key]}`,
    connectionType: 'ip',
    address,
    port: DEVICE_PORTS[key],
    lineWidth: 48,
    model: null,
    autoOpenDrawer: false,
  }));
  // Tills are numbered from one, so the first has code C1. It alone is tied to the card terminal
  // on the network, through the id that the card terminal below carries; the others go through the
  // cloud.
  const terminals: TerminalRecord[] = tills.map((name, index) => ({
    id: idOf(`cassa-${index + 1}`),
    locationId,
    name,
    code: `C${index + 1}`,
    ...(index === 0 ? { posId: idOf('pos'), amountExchangeMode: 'ecr17', cardCloudDevice: null } : THROUGH_CLOUD),
    requireCardOutcome: true,
    autoOpenDrawer: true,
    outOfServiceAt: null,
    lanAddress: null,
    lanPort: null,
    claim: null,
  }));
  const cardTerminals: CardTerminalRecord[] = [
    {
      id: idOf('pos'),
      locationId,
      name: 'POS banco',
      ip: address,
      port: DEVICE_PORTS.card,
      tid: '12345678',
      vendor: 'Ingenico',
      model: 'Desk/5000',
      enabled: true,
    },
  ];
  const fiscalPrinters: FiscalPrinterRecord[] = [
    {
      id: idOf('rt'),
      locationId,
      name: 'Registratore fiscale',
      connectionType: 'network',
      enabled: true,
      priority: 1,
      ip: address,
      port: DEVICE_PORTS.fiscal,
      timeoutMs: 10_000,
      vendor: 'Epson',
      model: 'FP-81 II RT',
      vatMapping: JSON.stringify({ 2200: 1, 1000: 2, 400: 3, 0: 4 }),
      defaultVatRateCode: 2,
      restartThreshold: null,
      restartWindow: null,
      counterDecayMinutes: null,
      terminalId: null,
      ereceiptEnabled: false,
      autoOpenDrawer: true,
      httpXmlOptions: null,
    },
  ];
  // A kitchen's printer is found by rewriting its department id: for location "roma",
  // "roma-cucina" becomes "roma-stampante-cucina", the id given to that printer above. Changing
  // either naming pattern alone would leave routes pointing at no printer.
  const terminalRoutes: TerminalRouteRecord[] = terminals.flatMap(({ id: terminalId }) =>
    departments.map(({ id: departmentId, systemType }) => {
      // Copies for the guests come out where the till stands.
      const printerId = systemType ? idOf('stampante-bar') : departmentId.replace(locationId, idOf('stampante'));
      // The id joins all three parts, so it stays unique across tills and departments, even though
      // the copies share one printer.
      return { id: `${terminalId}:${printerId}:${departmentId}`, terminalId, printerId, departmentId, copies: 1 };
    }),
  );
  // The record's id is the location's own, so there is one hub setup per location. The first till
  // serves as hub for both fiscal documents and order tickets.
  const locationHubs: LocationHubRecord[] = [
    {
      id: locationId,
      fiscalHubTerminalId: terminals[0]!.id,
      fiscalHubOnly: false,
      orderTicketHubTerminalId: terminals[0]!.id,
      webCashTerminalId: null,
      autoZClosureEnabled: false,
      autoZClosureTime: null,
    },
  ];
  // Drawn at random on each call, so building the same location twice gives two different keys,
  // unlike the ids, which stay the same.
  const lanKeys: LanKeyRecord[] = [{ id: idOf('lan'), locationId, secret: randomBytes(32).toString('base64') }];
  return {
    departments,
    printers,
    terminals,
    cardTerminals,
    fiscalPrinters,
    terminalRoutes,
    locationHubs,
    lanKeys,
  };
}
