/*
 * Answers the cloud's queries about assets and takes two changes: a written tag and a reported
 * fault. Every resolver narrows by location first, so an asset of another location looks as if it
 * did not exist. Single lookups answer null for an unknown asset, whereas the history and the
 * changes go through assetAt and refuse. The records live in the shared state, where a change puts
 * a whole new record in place of the old one.
 */
import { type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { AssetRecord } from './records';
import { assetView } from './view';

const assetsAt = ({ state }: CloudContext, { locationId }: AtLocation) => state.assets.where('locationId', locationId);

/** On a job, an asset that stands at somebody else's is probably the wrong one. */
function scannedView(asset: AssetRecord, { state }: CloudContext, workId?: string | null) {
  // Both customers must be known before they can differ. A job for a at an asset placed with b
  // sets the flag; an asset without a placement, or a scan without a job, leaves it false.
  const [expected, found] = [state.works.get(workId)?.customerId, asset.placement?.customerId];
  const otherCustomer = Boolean(expected && found && expected !== found);
  return { ...asset, archived: asset.archivedAt !== null, otherCustomer };
}

/**
 * A missing asset and one of another location get the same refusal, so callers can use the result
 * without a check of their own.
 */
function assetAt(context: CloudContext, { locationId, assetId }: AtLocation & { assetId: string }): AssetRecord {
  const asset = context.state.assets.get(assetId);
  if (asset?.locationId !== locationId) throw refusal('NOT_FOUND', 'asset_not_found');
  return asset;
}

interface FaultInput {
  id: string;
  assetId: string;
  reason: string;
  body?: string | null;
}

export const assetsModule: CloudModule = {
  Query: {
    assets: {
      needs: null,
      resolve: (args: AtLocation, context) => assetsAt(context, args).map((asset) => assetView(asset, context)),
    },
    asset: {
      needs: 'fleet.read',
      resolve: ({ id, ...args }: AtLocation & { id: string }, context) => {
        const asset = assetsAt(context, args).find((known) => known.id === id);
        return asset ? assetView(asset, context) : null;
      },
    },
    assetByCode: {
      needs: null,
      resolve: ({ code, workId, ...args }: AtLocation & { code: string; workId?: string | null }, context) => {
        // A scan may carry either the asset's own code or that of its short link, so both are
        // compared.
        const asset = assetsAt(context, args).find((known) => known.code === code || known.shortLinkCode === code);
        return asset ? scannedView(asset, context, workId) : null;
      },
    },
    assetHistory: {
      needs: 'fleet.read',
      // Reports are filtered out before the limit is applied, so a limit of 5 yields five other
      // entries if there are that many. Without a limit the whole history is returned.
      resolve: (
        {
          limit,
          includeReports,
          ...args
        }: AtLocation & { assetId: string; limit?: number | null; includeReports: boolean },
        context,
      ) =>
        assetAt(context, args)
          .history.filter(({ kind }) => includeReports || kind !== 'REPORT')
          .slice(0, limit ?? undefined),
    },
  },
  Mutation: {
    markAssetNfcWritten: {
      needs: 'fleet.write',
      resolve: ({ locked, ...args }: AtLocation & { assetId: string; locked: boolean }, context) =>
        context.state.assets.put({
          ...assetAt(context, args),
          nfcWrittenAt: context.nextInstant(),
          nfcLocked: locked,
        }),
    },
    reportAssetFault: {
      needs: null,
      // The sender chooses the id, which makes a repeated call harmless: the fault already kept
      // under it is returned and the history gets no second entry.
      resolve: ({ locationId, input }: AtLocation & { input: FaultInput }, context) => {
        const { id, assetId, reason, body = null } = input;
        const known = context.state.assetFaults.get(id);
        if (known) return known;
        // Looked up before anything is written, so a refusal leaves neither a fault nor a history
        // entry behind.
        const asset = assetAt(context, { locationId, assetId });
        const report = {
          kind: 'REPORT',
          date: context.nextInstant().slice(0, 10),
          title: reason,
          subtitle: body,
        } as const;
        // Put in front because the history is kept newest first and assetHistory cuts its limit
        // from the start.
        context.state.assets.put({ ...asset, history: [report, ...asset.history] });
        return context.state.assetFaults.put({ id, assetId, reason, body });
      },
    },
  },
};
