import { graphql } from '../graphql-executor';
import type { LegacyPresenceStatus } from '../schema-enums';

export const PosRedeemLegacyPresenceDocument = graphql<
  { redeemLegacyPresence: { status: LegacyPresenceStatus } },
  { locationId: string; code: string }
>(`
  mutation PosRedeemLegacyPresence($locationId: ID!, $code: String!) {
    redeemLegacyPresence(locationId: $locationId, code: $code) {
      status
    }
  }
`);
