import { graphql } from '../graphql-executor';
import type { PushPlatform } from '../schema-enums';

export interface RegisterPushDeviceInput {
  deviceId: string;
  token: string;
  platform: PushPlatform;
}

export const PosRegisterPushDeviceDocument = graphql<
  { registerPushDevice: unknown },
  { input: RegisterPushDeviceInput }
>('mutation PosRegisterPushDevice($input: RegisterPushDeviceInput!) { registerPushDevice(input: $input) }');

export const PosUnregisterPushDeviceDocument = graphql<{ unregisterPushDevice: unknown }, { deviceId: string }>(
  'mutation PosUnregisterPushDevice($deviceId: String!) { unregisterPushDevice(deviceId: $deviceId) }',
);
