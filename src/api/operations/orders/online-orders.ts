import { type AnswerOf, flag, listOf, text, value } from '../../fields-of';
import type { SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';

const ONLINE_ORDER_CHANNEL = { channel: value<SalesChannel>(), enabled: flag, paused: flag };
export interface OnlineOrderChannel extends AnswerOf<typeof ONLINE_ORDER_CHANNEL> {}

export const PosOnlineOrderSettingsDocument = operation<{ locationId: string }>(
  'query PosOnlineOrderSettings($locationId: ID!)',
)({ onlineOrderSettings: { $: 'locationId: $locationId', locationId: text, channels: listOf(ONLINE_ORDER_CHANNEL) } });

export const PosSetOnlineOrdersPausedDocument = operation<{
  input: { locationId: string; channel: SalesChannel; paused: boolean };
}>('mutation PosSetOnlineOrdersPaused($input: SetOnlineOrdersPausedInput!)')({
  setOnlineOrdersPaused: { $: 'input: $input', ...ONLINE_ORDER_CHANNEL },
});
