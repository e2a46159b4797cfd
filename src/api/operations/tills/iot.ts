import { type AnswerOf, text } from '../../fields-of';
import { operation } from '../../operation';

/** What a till needs to reach the broker. The token is a secret: never log it. */
const IOT_ACCESS = { endpoint: text, authorizerName: text, clientId: text, token: text, expiresAt: text };
export interface IotAccess extends AnswerOf<typeof IOT_ACCESS> {}

export const PosIotAccessDocument = operation<{ locationId: string; terminalId: string; deviceId: string }>(
  'query PosIotAccess($locationId: ID!, $terminalId: ID, $deviceId: ID)',
)({ iotAccess: { $: 'locationId: $locationId, terminalId: $terminalId, deviceId: $deviceId', ...IOT_ACCESS } });
