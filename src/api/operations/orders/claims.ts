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

export const PosClaimTerminalDocument = operation<
  { claimTerminal: { id: string; deviceLabel: string | null; deviceClaimedAt: string | null } },
  { input: ClaimTerminalInput }
>('mutation PosClaimTerminal($input: ClaimTerminalInput!)', {
  claimTerminal: { $: 'input: $input', id: true, deviceLabel: true, deviceClaimedAt: true },
});

export interface TransferLocationHubInput {
  locationId: string;
  fromTerminalId: string;
  toTerminalId: string;
  roles: HubRole[];
}

export const PosTransferLocationHubDocument = operation<
  { transferLocationHub: boolean },
  { input: TransferLocationHubInput }
>('mutation PosTransferLocationHub($input: TransferLocationHubInput!)', {
  transferLocationHub: { $: 'input: $input' },
});

export const PosTerminalLanAddressesDocument = operation<
  { terminals: { id: string; lanAddress: string | null; lanPort: number | null }[] },
  { locationId: string }
>('query PosTerminalLanAddresses($locationId: ID!)', {
  terminals: { $: 'locationId: $locationId', id: true, lanAddress: true, lanPort: true },
});
