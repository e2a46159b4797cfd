import { value } from '../../fields-of';
import { operation } from '../../operation';
import type { PushPlatform } from '../../schema-enums';

export interface RegisterPushDeviceInput {
  deviceId: string;
  token: string;
  platform: PushPlatform;
}

export const PosRegisterPushDeviceDocument = operation<{ input: RegisterPushDeviceInput }>(
  'mutation PosRegisterPushDevice($input: RegisterPushDeviceInput!)',
)({ registerPushDevice: value<unknown>({ $: 'input: $input' }) });

export const PosUnregisterPushDeviceDocument = operation<{ deviceId: string }>(
  'mutation PosUnregisterPushDevice($deviceId: String!)',
)({ unregisterPushDevice: value<unknown>({ $: 'deviceId: $deviceId' }) });
