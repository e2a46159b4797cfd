import { getOrCreateDeviceToken } from '../../api/device-token';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { openMqtt } from '../../platform/mqtt/open-mqtt';
import { createConnectionManager } from './connection-manager';
import { createHubElection } from './hub-election';
import { createIotHubService } from './iot-hub-service';

/** Everything that links one till to the cloud's broker. */
export function createIot(executor: GraphqlExecutor, deviceToken: () => Promise<string>) {
  const service = createIotHubService(openMqtt);
  const election = createHubElection({ service, executor, deviceToken });
  return { service, election, manager: createConnectionManager({ service, election }) };
}

// Those of this device.
export const {
  service: iotHubService,
  election: hubElection,
  manager: iotConnectionManager,
} = createIot(graphqlExecutor, getOrCreateDeviceToken);
