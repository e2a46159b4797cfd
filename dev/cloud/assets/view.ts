/*
 * Turns a stored asset into what a query answers, adding its customer, its open works and a public
 * address. Works are searched only when currentWork or nextWork is called, and then anew each
 * time.
 */
import type { CloudContext } from '../context';
import { customerView } from '../customers/view';
import type { WorkRecord } from '../works/records';
import type { AssetRecord } from './records';

export function assetView(asset: AssetRecord, context: CloudContext) {
  const { state, clock, origin } = context;
  const customer = state.customers.get(asset.placement?.customerId);
  const now = new Date(clock.now()).toISOString();
  const isThis = ({ assetId }: WorkRecord['assets'][number]) => assetId === asset.id;
  // Finished and cancelled works are left out. The rest run from the earliest planned start, with
  // unplanned ones in front because they compare as empty text.
  const works = () =>
    [...state.works.where('locationId', asset.locationId)]
      .filter(({ assets, status }) => status !== 'done' && status !== 'canceled' && assets.some(isThis))
      .toSorted((a, b) => ((a.plannedStartAt ?? '') < (b.plannedStartAt ?? '') ? -1 : 1));

  return {
    ...asset,
    placement: asset.placement && { ...asset.placement, customer: customer ? customerView(customer, context) : null },
    currentWork: () => works().find(({ status }) => status === 'in_progress') ?? null,
    // Times are compared as text, which is why now is written in ISO form. Thanks to the order,
    // the first match is the nearest one.
    nextWork: () => works().find(({ plannedStartAt }) => plannedStartAt !== null && plannedStartAt > now) ?? null,
    publicUrl: asset.shortLinkCode && `https://${new URL(origin).host}/r/${asset.shortLinkCode}`,
  };
}
