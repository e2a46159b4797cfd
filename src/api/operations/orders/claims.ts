import { listOf, numberOrNull, text, textOrNull, value } from '../../fields-of';
import { operation } from '../../operation';
import type { HubRole } from '../../schema-enums';

export interface ClaimTerminalInput {
  locationId: string;
  terminalId: string;
  deviceId: string;
  deviceLabel: string;
  /** Takes the till even from a device that is using it. */
  takeOver: boolean;
}

export const PosClaimTerminalDocument = operation<{ input: ClaimTerminalInput }>(
  'mutation PosClaimTerminal($input: ClaimTerminalInput!)',
)({ claimTerminal: { $: 'input: $input', id: text, deviceLabel: textOrNull, deviceClaimedAt: textOrNull } });

export interface TransferLocationHubInput {
  locationId: string;
  fromTerminalId: string;
  toTerminalId: string;
  roles: HubRole[];
}

export const PosTransferLocationHubDocument = operation<{ input: TransferLocationHubInput }>(
  'mutation PosTransferLocationHub($input: TransferLocationHubInput!)',
)({ transferLocationHub: value<boolean>({ $: 'input: $input' }) });

export const PosTerminalLanAddressesDocument = operation<{ locationId: string }>(
  'query PosTerminalLanAddresses($locationId: ID!)',
)({ terminals: listOf({ $: 'locationId: $locationId', id: text, lanAddress: textOrNull, lanPort: numberOrNull }) });
