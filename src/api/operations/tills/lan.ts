import type { Selection } from '../../fields-of';
import { operation } from '../../operation';

/** The secret of the link between the location's devices: never log it. */
export interface ServerLanKey {
  id: string;
  secret: string;
}

const LAN_KEYS: Selection<{ posLanKeys: ServerLanKey[] }> = {
  posLanKeys: { $: 'locationId: $locationId', id: true, secret: true },
};

export const PosLanKeysDocument = operation<{ posLanKeys: ServerLanKey[] }, { locationId: string }>(
  'query PosLanKeys($locationId: ID!)',
  LAN_KEYS,
);

export interface HandheldLanAnswer {
  posLanKeys: ServerLanKey[];
  terminals: { id: string; lanAddress: string | null; lanPort: number | null }[];
}

export const PosHandheldLanDocument = operation<HandheldLanAnswer, { locationId: string }>(
  'query PosHandheldLan($locationId: ID!)',
  { ...LAN_KEYS, terminals: { $: 'locationId: $locationId', id: true, lanAddress: true, lanPort: true } },
);

export const ReportTerminalLanAddressDocument = operation<
  { reportTerminalLanAddress: { id: string } },
  { input: { terminalId: string; locationId: string; address: string; port: number } }
>('mutation ReportTerminalLanAddress($input: ReportTerminalLanAddressInput!)', {
  reportTerminalLanAddress: { $: 'input: $input', id: true },
});
