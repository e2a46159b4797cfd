import { graphql } from '../graphql-executor';

/** The secret of the link between the location's devices: never log it. */
export interface ServerLanKey {
  id: string;
  secret: string;
}

const LAN_KEYS = 'posLanKeys(locationId: $locationId) { id secret }';

export const PosLanKeysDocument = graphql<{ posLanKeys: ServerLanKey[] }, { locationId: string }>(`
  query PosLanKeys($locationId: ID!) { ${LAN_KEYS} }`);

export interface HandheldLanAnswer {
  posLanKeys: ServerLanKey[];
  terminals: { id: string; lanAddress: string | null; lanPort: number | null }[];
}

export const PosHandheldLanDocument = graphql<HandheldLanAnswer, { locationId: string }>(`
  query PosHandheldLan($locationId: ID!) {
    ${LAN_KEYS}
    terminals(locationId: $locationId) { id lanAddress lanPort }
  }`);

export const ReportTerminalLanAddressDocument = graphql<
  { reportTerminalLanAddress: { id: string } },
  { input: { terminalId: string; locationId: string; address: string; port: number } }
>(`
  mutation ReportTerminalLanAddress($input: ReportTerminalLanAddressInput!) {
    reportTerminalLanAddress(input: $input) {
      id
    }
  }
`);
