import { createIot } from '../../../src/links/iot/iot';
import type { World } from '../../world';
import { CLOUD_PATHS } from '../addresses';
import { executorAs } from '../executor-as';

/** A till's link to a world's broker. As many as you like run in one process. */
export function linkedTill(world: World, userId: string, deviceId: string) {
  const endpoint = world.url.replace('http', 'ws') + CLOUD_PATHS.mqtt;
  const executor = executorAs(world.cloud, userId, {
    PosIotAccess: ({ iotAccess }: { iotAccess: object }) => ({ iotAccess: { ...iotAccess, endpoint } }),
  });
  return { executor, ...createIot(executor, async () => deviceId) };
}
