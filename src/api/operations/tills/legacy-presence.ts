import { operation } from '../../operation';
import type { LegacyPresenceStatus } from '../../schema-enums';

export const PosRedeemLegacyPresenceDocument = operation<
  { redeemLegacyPresence: { status: LegacyPresenceStatus } },
  { locationId: string; code: string }
>('mutation PosRedeemLegacyPresence($locationId: ID!, $code: String!)', {
  redeemLegacyPresence: { $: 'locationId: $locationId, code: $code', status: true },
});
