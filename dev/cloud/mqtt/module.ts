import { CLOUD_PATHS } from '../addresses';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { heldElsewhere, isFiscalHub, terminalAt } from '../devices/claims';
import { signBrokerToken } from './broker-token';

/** What the broker asks of whoever connects. */
export const AUTHORIZER = 'till-token';
const TOKEN_LASTS_MS = 24 * 60 * 60 * 1000;

interface AskingTill {
  locationId: string;
  terminalId: string;
  deviceId: string;
}

export const clientIdOf = (terminalId: string) => `t-${terminalId}`;

function iotAccess({ locationId, terminalId, deviceId }: AskingTill, context: CloudContext) {
  const terminal = terminalAt(context, locationId, terminalId);
  const fiscalHub = isFiscalHub(context, terminal);
  if (terminal.claim && terminal.claim.deviceId !== deviceId) {
    throw heldElsewhere('terminal_claimed_elsewhere', terminal.claim, fiscalHub);
  }
  const expiresAt = context.clock.now() + TOKEN_LASTS_MS;
  return {
    endpoint: context.origin.replace('http', 'ws') + CLOUD_PATHS.mqtt,
    authorizerName: AUTHORIZER,
    clientId: clientIdOf(terminalId),
    token: signBrokerToken({
      roles: ['terminal', ...(fiscalHub ? ['hub' as const] : [])],
      locationId,
      terminalId,
      expiresAt,
    }),
    expiresAt: new Date(expiresAt),
  };
}

export const mqttModule: CloudModule = { Query: { iotAccess: { needs: 'device.read', resolve: iotAccess } } };
