import { listOf, numberOrNull, text, textOrNull } from '../../fields-of';
import { operation } from '../../operation';

/** The secrets of the link between the location's devices: never log them. */
const LAN_KEYS = { posLanKeys: listOf({ $: 'locationId: $locationId', id: text, secret: text }) };

export const PosLanKeysDocument = operation<{ locationId: string }>('query PosLanKeys($locationId: ID!)')(LAN_KEYS);

export const PosHandheldLanDocument = operation<{ locationId: string }>('query PosHandheldLan($locationId: ID!)')({
  ...LAN_KEYS,
  terminals: listOf({ $: 'locationId: $locationId', id: text, lanAddress: textOrNull, lanPort: numberOrNull }),
});

export const ReportTerminalLanAddressDocument = operation<{
  input: { terminalId: string; locationId: string; address: string; port: number };
}>('mutation ReportTerminalLanAddress($input: ReportTerminalLanAddressInput!)')({
  reportTerminalLanAddress: { $: 'input: $input', id: text },
});
