import { GraphqlRequestError, type GraphqlExecutor } from '../../../src/api/graphql-executor';
import { createIot } from '../../../src/links/iot/iot';
import type { World } from '../../world';
import { CLOUD_PATHS } from '../addresses';
import { executorAs } from '../executor-as';

/** A till's link to a world's broker. As many as you like run in one process. */
export function linkedTill(world: World, userId: string, deviceId: string) {
  const endpoint = world.url.replace('http', 'ws') + CLOUD_PATHS.mqtt;
  const online = executorAs(world.cloud, userId, {
    PosIotAccess: ({ iotAccess }: { iotAccess: object }) => ({ iotAccess: { ...iotAccess, endpoint } }),
  });
  const line = { isCut: false };
  const executor: GraphqlExecutor = {
    execute: async (...call) => {
      if (line.isCut) throw new GraphqlRequestError('no line', { serverAnswered: false });
      return online.execute(...call);
    },
  };
  return { executor, line, ...createIot(executor, async () => deviceId) };
}
