import type { SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';

export interface OnlineOrderChannel {
  channel: SalesChannel;
  enabled: boolean;
  paused: boolean;
}

export const PosOnlineOrderSettingsDocument = operation<
  { onlineOrderSettings: { locationId: string; channels: OnlineOrderChannel[] } },
  { locationId: string }
>('query PosOnlineOrderSettings($locationId: ID!)', {
  onlineOrderSettings: {
    $: 'locationId: $locationId',
    locationId: true,
    channels: { channel: true, enabled: true, paused: true },
  },
});

export const PosSetOnlineOrdersPausedDocument = operation<
  { setOnlineOrdersPaused: OnlineOrderChannel },
  { input: { locationId: string; channel: SalesChannel; paused: boolean } }
>('mutation PosSetOnlineOrdersPaused($input: SetOnlineOrdersPausedInput!)', {
  setOnlineOrdersPaused: { $: 'input: $input', channel: true, enabled: true, paused: true },
});
