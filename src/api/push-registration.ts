import {
  notificationPermissionGranted,
  pushToken,
  requestNotificationPermission,
} from '../platform/notifications/notifications';
import { pushProjectId } from '../platform/notifications';
import { log } from '../platform/log';
import { deviceInfo } from './device-info';
import { getOrCreateDeviceToken } from './device-token';
import { executeGraphql } from './execute-graphql';
import {
  PosRegisterPushDeviceDocument,
  PosUnregisterPushDeviceDocument,
  type RegisterPushDeviceInput,
} from './operations/tills/push-devices';
import { PushPlatform } from './schema-enums';

export type PushRegistrationOutcome = 'unsupported' | 'noPermission' | 'noToken' | 'registered' | 'failed';

export interface PushRegistrationSteps {
  platform: PushPlatform | null;
  projectId(): string | null;
  isSunmi(): Promise<boolean>;
  permission(): Promise<boolean>;
  token(projectId: string): Promise<string | null>;
  deviceId(): Promise<string>;
  register(input: RegisterPushDeviceInput): Promise<unknown>;
}

/** Never fails: the next sign-in tries again. */
export async function registerPushDevice(steps: PushRegistrationSteps): Promise<PushRegistrationOutcome> {
  const { platform } = steps;
  const projectId = steps.projectId();
  if (!platform || !projectId || (await steps.isSunmi().catch(() => true))) return 'unsupported';
  try {
    if (!(await steps.permission())) return 'noPermission';
    const token = await steps.token(projectId);
    if (!token) return 'noToken';
    await steps.register({ deviceId: await steps.deviceId(), token, platform });
    return 'registered';
  } catch (error) {
    log.warn('push: dispositivo non registrato, si riprova al prossimo accesso', error);
    return 'failed';
  }
}

const onThisDevice: Omit<PushRegistrationSteps, 'permission'> = {
  platform: PushPlatform.Android,
  projectId: () => pushProjectId,
  isSunmi: async () => (await deviceInfo.manufacturer()).toLowerCase() === 'sunmi',
  token: pushToken,
  deviceId: getOrCreateDeviceToken,
  register: (input) => executeGraphql(PosRegisterPushDeviceDocument, { input }),
};

/** Registers a device that may be notified already, without asking anybody. */
export const registerPushOnSignIn = (): Promise<PushRegistrationOutcome> =>
  registerPushDevice({ ...onThisDevice, permission: notificationPermissionGranted });

export const askPushPermissionAndRegister = (): Promise<PushRegistrationOutcome> =>
  registerPushDevice({ ...onThisDevice, permission: requestNotificationPermission });

/** Whoever leaves the device doesn't wait for the cloud: after the limit the request goes on alone. */
export async function unregisterPushDevice(timeoutMs = 5000): Promise<void> {
  if (!pushProjectId) return;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, timeoutMs);
  });
  const unregister = async () => {
    const deviceId = await getOrCreateDeviceToken();
    await executeGraphql(PosUnregisterPushDeviceDocument, { deviceId });
  };
  try {
    await Promise.race([unregister(), limit]);
  } catch (error) {
    log.warn('push: dispositivo non tolto all’uscita', error);
  } finally {
    clearTimeout(timer);
  }
}
