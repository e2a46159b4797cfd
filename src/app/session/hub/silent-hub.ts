/*
 * Decides whether this till may offer to take the hub's place, and for which roles.
 * evaluateHubTransfer goes from local checks to slower network ones: the permission, the last
 * presence sample, the roles in the catalogue, a probe of the hub on the local network and, for
 * the fiscal role, a probe of the printers. The first check that fails ends it with null. It keeps
 * no state: HubTransfer holds the question and the time of the declined one, and uses isSilent
 * again to withdraw a question once the hub is heard.
 */
import { executeGraphql } from '../../../api/execute-graphql';
import { PosTerminalLanAddressesDocument } from '../../../api/operations/orders/claims';
import { HubRole } from '../../../api/schema-enums';
import { hubIsSilent, terminalIdFromClientId, type HubPresenceSample } from '../../../links/hub-presence';
import type { TillDevices } from '../../../links/till-devices';
import { log } from '../../../platform/log';
import { MAKES } from '../../../printers/fiscal/makes';
import { resolveFiscalPrinter } from '../../../printers/fiscal/resolve-printer';
import { probeOverTcp } from '../../../printers/transports/probe-over-tcp';
import { readFiscalPrinters } from '../../../store/catalogue/readers/printers';
import { readLocationHub, readTerminals } from '../../../store/catalogue/readers/tills';
import type { LocationHub } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { houseNow } from '../../../store/server-clock';
import type { TillSession } from '../../../store/session/till-session';

/** The proposal to do here what a silent hub doesn't do any more. */
export interface HubTransferQuestion {
  hubTerminalId: string;
  hubName: string;
  roles: HubRole[];
  /** When the hub was last heard: a proposal that was declined isn't made again for the same silence. */
  presenceAt: number;
}

export const HUB_CONTROL_PERMISSION = 'hub.control';
const HUB_LAN_RESOLVE_MS = 3000;

/** Asks whoever could know whether the hub is really gone, the cheapest first. */
export async function evaluateHubTransfer(
  db: LocalDb,
  { locationId, terminalId }: TillSession,
  declinedAt: number | null,
  devices: TillDevices,
): Promise<HubTransferQuestion | null> {
  if (!hasPermission(db, locationId, HUB_CONTROL_PERMISSION)) return null;
  const sample = devices.getHubPresenceSample();
  // The time of the sample stands for the silence: dismiss keeps the question's presenceAt, which
  // is this receivedAt. Declined with 1000, a sample still at 1000 gives null, while a later one
  // at 5000 may lead to a new question.
  if (!sample || sample.receivedAt === declinedAt) return null;
  const hubTerminalId = terminalIdFromClientId(sample.presence.clientId);
  // A client id that gives no terminal, or gives this one, leaves no other till to take over from.
  if (hubTerminalId === null || hubTerminalId === terminalId) return null;
  const roles = transferableRoles(readLocationHub(db, locationId), hubTerminalId);
  // Judged first without a probe, so that a hub whose presence is recent enough costs no network
  // traffic at each heartbeat.
  if (roles.length === 0 || !isSilent(sample)) return null;

  // The same sample is judged again with the probe's answer, and with the time read anew because
  // the probe may have taken seconds.
  if (!isSilent(sample, await hubLanReachable(locationId, hubTerminalId, devices))) return null;
  // A hub that holds just the order ticket role skips this check, since no fiscal printer has to
  // be reached for it.
  if (roles.includes(HubRole.Fiscal) && !(await hubPrinterReachable(db, locationId))) {
    log.info('hub: l’hub tace ma nessuna sua RT di rete risponde da qui, niente domanda');
    return null;
  }
  const hubName = readTerminals(db, locationId).find(({ id }) => id === hubTerminalId)?.name ?? 'La cassa hub';
  return { hubTerminalId, hubName, roles, presenceAt: sample.receivedAt };
}

export const isSilent = ({ presence, receivedAt }: HubPresenceSample, lanReachable: boolean | null = null): boolean =>
  hubIsSilent({
    lastPresenceAt: receivedAt,
    presenceConnected: typeof presence.connected === 'boolean' ? presence.connected : null,
    // It has said good-bye: nobody has to be asked to take its place.
    voluntaryOffline: presence.connected === false,
    lanReachable,
    now: houseNow().getTime(),
  });

/**
 * The two roles are compared one by one because they may belong to different tills. If A is the
 * fiscal hub and B the order ticket hub, a silent A gives the fiscal role alone; without a hub
 * record the list is empty.
 */
function transferableRoles(hub: LocationHub | null, hubTerminalId: string): HubRole[] {
  const roles: HubRole[] = [];
  if (hub?.fiscalHubTerminalId === hubTerminalId) roles.push(HubRole.Fiscal);
  if (hub?.orderTicketHubTerminalId === hubTerminalId) roles.push(HubRole.OrderTicket);
  return roles;
}

/** Null when nobody knows where on the local network the till would be. */
export async function hubLanReachable(
  locationId: string,
  hubTerminalId: string,
  devices: TillDevices,
): Promise<boolean | null> {
  // The cloud is asked for the address only when the devices can't resolve the till themselves.
  const place =
    (await devices.resolveMother(hubTerminalId, HUB_LAN_RESOLVE_MS)) ??
    (await reportedPlace(locationId, hubTerminalId));
  // An unknown place stays null, apart from false, which means that a known place was probed
  // without success.
  return place && (await probeOverTcp(place.address, place.port)).ok;
}

/**
 * A failed request, a terminal that isn't listed and a missing address or port all give null, so a
 * cloud that can't be reached doesn't count as proof that the hub is gone.
 */
async function reportedPlace(locationId: string, terminalId: string) {
  try {
    const { terminals } = await executeGraphql(PosTerminalLanAddressesDocument, { locationId });
    const { lanAddress, lanPort } = terminals.find(({ id }) => id === terminalId) ?? {};
    return lanAddress && lanPort ? { address: lanAddress, port: lanPort } : null;
  } catch (error) {
    log.info('hub: indirizzo in rete locale dell’hub non letto', error);
    return null;
  }
}

/** Whether this till could print the receipts in the hub's place. */
export async function hubPrinterReachable(db: LocalDb, locationId: string): Promise<boolean> {
  // Printers are probed one after another up to the first that answers, so the waits for dead ones
  // add up. With none that qualifies the result is false, and no fiscal transfer is proposed.
  for (const printer of readFiscalPrinters(db, locationId)) {
    // A printer bound to a terminal is passed over, even when it is a network one.
    if (printer.terminalId !== null || !printer.enabled || printer.connectionType !== 'network') continue;
    const resolved = resolveFiscalPrinter(printer);
    if (!resolved.ok || !resolved.config.ip) continue;
    const { ip, port, vendor } = resolved.config;
    if ((await probeOverTcp(ip, port ?? MAKES[vendor].port)).ok) return true;
  }
  return false;
}
