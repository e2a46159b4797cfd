/*
 * Carries out the closure's three requests to the cloud over GraphQL, turning missing answers into
 * plain values; errors pass through to the caller.
 */
import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosLocationAutoZClosureDocument,
  PosRtDocumentContentDocument,
  ReportRtReconciliationDocument,
} from '../../api/operations/payments/receipts';
import type { ClosureServer } from './closure-deps';

const DEFAULT_TIME = '23:57';

export const createClosureServer = ({ execute }: GraphqlExecutor): ClosureServer => ({
  async autoZClosure(locationId) {
    const { locationHub } = await execute(PosLocationAutoZClosureDocument, { locationId });
    // Without a location hub the closure counts as switched off, whatever the default time says.
    return {
      enabled: locationHub?.autoZClosureEnabled ?? false,
      time: locationHub?.autoZClosureTime ?? DEFAULT_TIME,
    };
  },
  documentContent: async (locationId, url) =>
    (await execute(PosRtDocumentContentDocument, { locationId, url })).rtDocumentContent ?? null,
  async report(locationId, rows) {
    // The rows come in as readonly, so a copy goes into the request.
    await execute(ReportRtReconciliationDocument, { input: { locationId, rows: [...rows] } });
  },
});
