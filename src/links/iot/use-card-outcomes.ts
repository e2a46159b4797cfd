import { useEffect } from 'react';
import { publishCloudOutcome } from '../../card/cloud/outcome-news';
import { log } from '../../platform/log';
import type { TillSession } from '../../store/session/till-session';
import type { IotConnectionState } from './connection-state';
import { iotHubService } from './iot';
import { terminalCardOutcomesTopic } from './topics';

/** The cloud says at once when a card payment has ended. Without its word the till asks every few seconds. */
export function useCardOutcomes({ locationId, terminalId }: TillSession, iot: IotConnectionState): void {
  const isConnected = iot.connectionState === 'connected';
  useEffect(() => {
    if (!isConnected) return;
    iotHubService
      .subscribe(terminalCardOutcomesTopic(locationId, terminalId), publishCloudOutcome)
      .catch((error: unknown) => log.warn('iot: esiti delle carte non ascoltati', error));
    // The subscriptions end with each connection.
  }, [locationId, terminalId, isConnected, iot.reconnectCount]);
}
