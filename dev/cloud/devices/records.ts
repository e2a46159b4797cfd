import { Records } from '../records';

export interface TerminalRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly code: string | null;
  /** The card terminal that this till uses unless told otherwise. */
  readonly posId: string | null;
  readonly requireCardOutcome: boolean;
  readonly amountExchangeMode: 'cloud' | 'ecr17';
  readonly autoOpenDrawer: boolean;
  readonly cardCloudDevice: { readonly id: string; readonly name: string; readonly enabled: boolean } | null;
  readonly outOfServiceAt: string | null;
  readonly lanAddress: string | null;
  readonly lanPort: number | null;
  /** The device that works as this till. */
  readonly claim: TerminalClaim | null;
}

export interface TerminalClaim {
  readonly deviceId: string;
  readonly deviceLabel: string;
  readonly claimedAt: string;
  readonly lastUsedAt: string;
}

export interface CardTerminalRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly ip: string | null;
  readonly port: number | null;
  readonly tid: string | null;
  readonly vendor: string | null;
  readonly model: string | null;
  readonly enabled: boolean;
}

export interface PrinterRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly connectionType: 'bluetooth' | 'ip' | 'sunmi_internal';
  readonly address: string | null;
  readonly port: number | null;
  /** Characters a line. */
  readonly lineWidth: number | null;
  readonly model: string | null;
  readonly autoOpenDrawer: boolean;
}

export interface FiscalPrinterRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly connectionType: 'internal' | 'network' | 'usb';
  readonly enabled: boolean;
  readonly priority: number;
  readonly ip: string | null;
  readonly port: number | null;
  readonly timeoutMs: number | null;
  readonly vendor: string | null;
  readonly model: string | null;
  /** JSON: VAT basis points to the printer's departments. */
  readonly vatMapping: string | null;
  readonly defaultVatRateCode: number | null;
  readonly restartThreshold: number | null;
  readonly restartWindow: number | null;
  readonly counterDecayMinutes: number | null;
  /** The till that drives the printer; null leaves it to the fiscal hub. */
  readonly terminalId: string | null;
  readonly ereceiptEnabled: boolean | null;
  readonly autoOpenDrawer: boolean | null;
  /** JSON with the printer's user name and password. */
  readonly httpXmlOptions: string | null;
}

/** Which printer takes a department's tickets for a till. */
export interface TerminalRouteRecord {
  readonly id: string;
  readonly terminalId: string;
  readonly printerId: string;
  readonly departmentId: string;
  readonly copies: number;
}

/** What a location's tills do for each other; the id is the location's. */
export interface LocationHubRecord {
  readonly id: string;
  readonly fiscalHubTerminalId: string | null;
  readonly fiscalHubOnly: boolean;
  readonly orderTicketHubTerminalId: string | null;
  readonly webCashTerminalId: string | null;
  readonly autoZClosureEnabled: boolean | null;
  /** Local time, HH:MM. */
  readonly autoZClosureTime: string | null;
}

export interface LanKeyRecord {
  readonly id: string;
  readonly locationId: string;
  readonly secret: string;
}

/** Something that went wrong on a till and waits for a person. */
export interface DeviceIssueRecord {
  readonly id: string;
  readonly locationId: string;
  readonly terminalId: string | null;
  readonly kind: string;
  readonly code: string;
  readonly params: readonly { readonly key: string; readonly value: string }[];
  readonly occurredAt: string;
  /** When the trouble was over, or somebody said so. */
  readonly settledAt: string | null;
  /** What the back office asks the till to do about it. */
  readonly request: { readonly id: string; readonly action: 'discard' | 'retry' } | null;
  readonly lastAnswer: DeviceIssueAnswer | null;
  /** What discarding the command would take with it. */
  readonly lane: DeviceIssueLane | null;
}

export interface DeviceIssueAnswer {
  readonly requestId: string;
  readonly outcome: string;
  readonly discardedAlong?: number | null;
  readonly keptInLane?: number | null;
  readonly tillDiscardedAt?: string | null;
}

export interface DeviceIssueLane {
  readonly takesTheOrder: boolean;
  readonly behind: number;
  readonly along: readonly { readonly kind: string; readonly count: number }[];
  readonly kept: readonly { readonly kind: string; readonly count: number }[];
}

export const deviceRecords = () => ({
  terminals: new Records<TerminalRecord>(),
  cardTerminals: new Records<CardTerminalRecord>(),
  printers: new Records<PrinterRecord>(),
  fiscalPrinters: new Records<FiscalPrinterRecord>(),
  terminalRoutes: new Records<TerminalRouteRecord>(),
  locationHubs: new Records<LocationHubRecord>(),
  lanKeys: new Records<LanKeyRecord>(),
  deviceIssues: new Records<DeviceIssueRecord>(),
});
