import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../platform/log';
import { setGraphqlEndpoint } from './execute-graphql';
import { registerPushDevice, unregisterPushDevice, type PushRegistrationSteps } from './push-registration';

vi.mock('../platform/notifications', () => ({ pushProjectId: 'project', notificationService: null }));

const fails = async () => {
  throw new Error('no network');
};

const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
beforeEach(() => warn.mockClear());

it.each<{ steps: Partial<PushRegistrationSteps>; outcome: string; asked: boolean; warned?: boolean }>([
  { steps: { platform: null }, outcome: 'unsupported', asked: false },
  { steps: { projectId: () => '' }, outcome: 'unsupported', asked: false },
  { steps: { isSunmi: async () => true }, outcome: 'unsupported', asked: false },
  { steps: { isSunmi: fails }, outcome: 'unsupported', asked: false },
  { steps: { permission: async () => false }, outcome: 'noPermission', asked: true },
  { steps: { token: async () => null }, outcome: 'noToken', asked: true },
  { steps: { deviceId: fails }, outcome: 'failed', asked: true, warned: true },
  { steps: { register: fails }, outcome: 'failed', asked: true, warned: true },
  { steps: {}, outcome: 'registered', asked: true },
])('ends in $outcome with $steps', async ({ steps, outcome, asked, warned = false }) => {
  const permission = vi.fn(steps.permission ?? (async () => true));
  const register = vi.fn(steps.register ?? (async () => true));
  const result = await registerPushDevice({
    platform: 'ANDROID',
    projectId: () => 'project',
    isSunmi: async () => false,
    token: async (projectId) => `token of ${projectId}`,
    deviceId: async () => 'device',
    ...steps,
    permission,
    register,
  });
  expect(result).toBe(outcome);
  expect(permission).toHaveBeenCalledTimes(asked ? 1 : 0);
  expect(warn).toHaveBeenCalledTimes(warned ? 1 : 0);
  if (outcome === 'registered') {
    expect(register).toHaveBeenCalledWith({ deviceId: 'device', token: 'token of project', platform: 'ANDROID' });
  }
});

it.each([
  { cloud: 'never answers', getIdToken: () => new Promise<null>(() => {}), warnings: 0 },
  { cloud: 'refuses', getIdToken: async () => null, warnings: 1 },
])('lets a device be wiped though the cloud $cloud', async ({ getIdToken, warnings }) => {
  setGraphqlEndpoint('http://127.0.0.1:9', { getIdToken });
  await unregisterPushDevice(20);
  expect(warn).toHaveBeenCalledTimes(warnings);
});
