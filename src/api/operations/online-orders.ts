import type { SalesChannel } from '../schema-enums';
import { graphql } from '../graphql-executor';

export interface OnlineOrderChannel {
  channel: SalesChannel;
  enabled: boolean;
  paused: boolean;
}

export const PosOnlineOrderSettingsDocument = graphql<
  { onlineOrderSettings: { locationId: string; channels: OnlineOrderChannel[] } },
  { locationId: string }
>(`
  query PosOnlineOrderSettings($locationId: ID!) {
    onlineOrderSettings(locationId: $locationId) {
      locationId
      channels {
        channel
        enabled
        paused
      }
    }
  }
`);

export const PosSetOnlineOrdersPausedDocument = graphql<
  { setOnlineOrdersPaused: OnlineOrderChannel },
  { input: { locationId: string; channel: SalesChannel; paused: boolean } }
>(`
  mutation PosSetOnlineOrdersPaused($input: SetOnlineOrdersPausedInput!) {
    setOnlineOrdersPaused(input: $input) {
      channel
      enabled
      paused
    }
  }
`);
