import { operation } from '../../operation';

/** What a till needs to reach the broker. The token is a secret: never log it. */
export interface IotAccess {
  endpoint: string;
  authorizerName: string;
  clientId: string;
  token: string;
  expiresAt: string;
}

export const PosIotAccessDocument = operation<
  { iotAccess: IotAccess },
  { locationId: string; terminalId: string; deviceId: string }
>('query PosIotAccess($locationId: ID!, $terminalId: ID, $deviceId: ID)', {
  iotAccess: {
    $: 'locationId: $locationId, terminalId: $terminalId, deviceId: $deviceId',
    endpoint: true,
    authorizerName: true,
    clientId: true,
    token: true,
    expiresAt: true,
  },
});
