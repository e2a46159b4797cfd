import { value } from '../../fields-of';
import { operation } from '../../operation';
import type { LegacyPresenceStatus } from '../../schema-enums';

export const PosRedeemLegacyPresenceDocument = operation<{ locationId: string; code: string }>(
  'mutation PosRedeemLegacyPresence($locationId: ID!, $code: String!)',
)({ redeemLegacyPresence: { $: 'locationId: $locationId, code: $code', status: value<LegacyPresenceStatus>() } });
