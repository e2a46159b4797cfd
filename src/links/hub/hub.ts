import { hubElection, iotConnectionManager, iotHubService } from '../iot/iot';
import { createHubService } from './service/hub-service';

/** That of this device. */
export const hubService = createHubService({
  service: iotHubService,
  manager: iotConnectionManager,
  election: hubElection,
});
