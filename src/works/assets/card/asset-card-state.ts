import type { AssetDetail, AssetPlacement } from '../../../api/operations/works/assets';
import { customerName } from '../../../domain/customers/full-name';
import { joined } from '../../../domain/joined';
import { addressLine } from '../../../domain/works/labels/work-labels';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import type { RemoteQueryState } from '../../../ui/remote/use-remote-query';
import type { FieldAsset } from '../../data/store/field-assets';

type KnownAsset = Pick<FieldAsset, 'code' | 'name'>;

export type AssetCardState =
  | { kind: 'loading' }
  | { kind: 'ready'; asset: AssetDetail }
  /** What the device itself holds. */
  | { kind: 'short'; code: string | null; name: string | null }
  | { kind: 'failed'; text: string };

const short = (known: KnownAsset | null): AssetCardState => ({
  kind: 'short',
  code: known?.code ?? null,
  name: known?.name ?? null,
});

/** `asked` is null for whoever may not read more than the device holds. */
export function assetCardState(
  asked: RemoteQueryState<AssetDetail | null> | null,
  known: KnownAsset | null,
): AssetCardState {
  if (asked === null) return short(known);
  if (asked.status === 'loading') return { kind: 'loading' };
  if (asked.status === 'error') return known ? short(known) : { kind: 'failed', text: workErrorText(asked.error) };
  return asked.data
    ? { kind: 'ready', asset: asked.data }
    : { kind: 'failed', text: 'Questo bene non c’è più in questa sede.' };
}

/** "Bar Sport, Via San Vincenzo 44, Genova" */
export function placementText(placement: AssetPlacement | null): string {
  if (!placement) return 'Non ancora collocato';
  if (placement.kind === 'SITE') return 'In sede';
  const customer = customerName(placement.customer ?? {});
  return joined(', ', customer, addressLine(placement)) || 'Un punto sulla mappa';
}
