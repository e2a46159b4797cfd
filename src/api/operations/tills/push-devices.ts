import { operation } from '../../operation';
import type { PushPlatform } from '../../schema-enums';

export interface RegisterPushDeviceInput {
  deviceId: string;
  token: string;
  platform: PushPlatform;
}

export const PosRegisterPushDeviceDocument = operation<
  { registerPushDevice: unknown },
  { input: RegisterPushDeviceInput }
>('mutation PosRegisterPushDevice($input: RegisterPushDeviceInput!)', { registerPushDevice: { $: 'input: $input' } });

export const PosUnregisterPushDeviceDocument = operation<{ unregisterPushDevice: unknown }, { deviceId: string }>(
  'mutation PosUnregisterPushDevice($deviceId: String!)',
  { unregisterPushDevice: { $: 'deviceId: $deviceId' } },
);
