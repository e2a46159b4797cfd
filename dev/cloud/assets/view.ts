import type { CloudContext } from '../context';
import type { WorkRecord } from '../works/records';
import type { AssetRecord } from './records';

export function assetView(asset: AssetRecord, { state, clock, origin }: CloudContext) {
  const now = new Date(clock.now()).toISOString();
  const works = () =>
    [...state.works.where('locationId', asset.locationId)]
      .filter(({ assets, status }) => status !== 'done' && status !== 'canceled' && assets.some(isThis))
      .toSorted((a, b) => ((a.plannedStartAt ?? '') < (b.plannedStartAt ?? '') ? -1 : 1));
  const isThis = ({ assetId }: WorkRecord['assets'][number]) => assetId === asset.id;

  return {
    ...asset,
    placement: asset.placement && {
      ...asset.placement,
      customer: state.customers.get(asset.placement.customerId) ?? null,
    },
    currentWork: () => works().find(({ status }) => status === 'in_progress') ?? null,
    nextWork: () => works().find(({ plannedStartAt }) => plannedStartAt !== null && plannedStartAt > now) ?? null,
    publicUrl: asset.shortLinkCode && `https://${new URL(origin).host}/r/${asset.shortLinkCode}`,
  };
}
