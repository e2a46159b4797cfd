import type { GraphqlExecutor } from '../../api/graphql-executor';
import { decodeJwtPayload } from '../../api/id-token';
import { PosIotAccessDocument, type IotAccess } from '../../api/operations/tills/iot';
import { isRecord, type JsonObject } from '../../domain/json';
import type { MqttTarget } from '../../platform/mqtt/mqtt';
import {
  TERMINAL_CLAIMED_ELSEWHERE_RULE,
  TerminalClaimedElsewhereError,
  terminalHolderOf,
} from '../../store/session/terminal-holder';

export async function fetchIotAccess(
  executor: GraphqlExecutor,
  till: { locationId: string; terminalId: string; deviceId: string },
): Promise<IotAccess> {
  try {
    return (await executor.execute(PosIotAccessDocument, till)).iotAccess;
  } catch (error) {
    const holder = terminalHolderOf(error, TERMINAL_CLAIMED_ELSEWHERE_RULE);
    throw holder ? new TerminalClaimedElsewhereError(holder) : error;
  }
}

const THIS_MACHINE = /^ws:\/\/(([\w-]+\.)*localhost|127(\.\d+){3}|\[::1\])(:\d+)?(\/|$)/;

/** The token goes where neither an address nor a log shows it, and in the clear only to this machine. */
export function brokerTarget({ endpoint, authorizerName, clientId, token }: IotAccess): MqttTarget {
  const url = endpoint.includes('://') ? endpoint : `wss://${endpoint}/mqtt`;
  if (!url.startsWith('wss://') && !THIS_MACHINE.test(url))
    throw new Error('IoT: il broker non è su una linea cifrata');
  const username = `?x-amz-customauthorizer-name=${encodeURIComponent(authorizerName)}`;
  return { url, clientId, username, password: token };
}

const ROLES = ['terminal', 'hub', 'admin'] as const;
type IotRole = (typeof ROLES)[number];

/** What the cloud lets this till be. A token that can't be read makes it an ordinary one. */
export function readIotRoles(token: string): IotRole[] {
  const { roles } = claimsOf(token);
  return Array.isArray(roles) ? roles.filter((role) => ROLES.includes(role)) : [];
}

function claimsOf(token: string): JsonObject {
  try {
    // The claims come first here, where other tokens have a header.
    const claims: unknown = decodeJwtPayload(`.${token}`);
    return isRecord(claims) ? claims : {};
  } catch {
    return {};
  }
}
