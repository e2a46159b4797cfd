import { useEffect, useState } from 'react';
import type { PermissionKey } from '../../../domain/permission-keys';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { PosText } from '../../../ui/kit/text/pos-text';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import type { DetailScreenProps } from '../../../ui/pages/detail/detail-screen';
import { useCatalogVersion } from '../../../ui/use-catalog-version';
import { useLocalDb } from '../../data/on-device/field-work-provider';
import { CensusPlaceView } from '../census/census-place-view';
import { MessagePage } from '../message-page';
import { Shielded } from '../shielded';
import type { AssetCardState } from './asset-card-state';
import { AssetCards } from './asset-cards';
import { useAssetCard, useAssetHistory } from './use-asset-card';

type ShownAsset = Extract<AssetCardState, { kind: 'ready' | 'short' }>;

const READ_BY: Record<string, string> = { QR: 'letto con il QR', NFC: 'letto con il tag NFC' };

/** Where an asset is, what happens to it next and what has happened so far. */
export function AssetDetailScreen({ locationId, assetId }: { locationId: string; assetId: string }) {
  const db = useLocalDb();
  useCatalogVersion();
  const permissions = readPermissions(db, locationId);
  const mayAny = (...keys: PermissionKey[]) => keys.some((key) => permissions.includes(key));
  const navigation = usePosNavigation();
  const { state, refetch } = useAssetCard(locationId, assetId, mayAny('fleet.read'));
  const [isPlacing, setPlacing] = useState(false);
  const [wasPlaced, setPlaced] = useState(false);
  const history = useAssetHistory(locationId, state.kind === 'ready' ? assetId : null, wasPlaced);

  const { code, name } = namesOf(state);
  const title = code || name || undefined;
  useEffect(() => navigation.setOptions({ title }), [navigation, title]);

  if (state.kind === 'loading') return <MessagePage text="Carico il bene…" />;
  if (state.kind === 'failed') return <MessagePage text={state.text} onRetry={() => void refetch()} />;
  if (isPlacing) {
    return (
      <Shielded key="place" shown="place">
        <CensusPlaceView
          locationId={locationId}
          asset={{ id: assetId, code, name }}
          method="manual"
          caption={name ?? undefined}
          onSaved={() => {
            setPlaced(true);
            setPlacing(false);
          }}
          onCancel={() => setPlacing(false)}
        />
      </Shielded>
    );
  }

  const actions: DetailScreenProps['actions'] = [
    ...(mayAny('workSelf.report', 'fleet.write')
      ? [{ label: 'Guasto', onPress: () => navigation.navigate('AssetFault', { assetId }) }]
      : []),
    ...(mayAny('workSelf.lines', 'fleet.write')
      ? [
          {
            label: 'Porta in',
            color: 'primary',
            variant: 'filled',
            leadingIcon: 'arrow-left-right',
            onPress: () => setPlacing(true),
          } as const,
        ]
      : []),
  ];
  const caption = captionOf(state);
  return (
    <Shielded key="card" shown="card">
      <DetailScreen
        centered
        actions={actions}
        hint={wasPlaced && <PosText tone="success">Collocazione salvata: parte appena c’è rete.</PosText>}
      >
        {caption !== '' && (
          <PosText variant="caption" tone="muted">
            {caption}
          </PosText>
        )}
        {state.kind === 'ready' ? (
          <AssetCards asset={state.asset} history={history} timeZone={readLocationTimeZone(db, locationId)} />
        ) : (
          <DetailCard title="Bene">
            <PosText weight="medium">{code || '—'}</PosText>
            <PosText variant="caption" tone="muted">
              Dove si trova e lo storico li vede l’ufficio.
            </PosText>
          </DetailCard>
        )}
      </DetailScreen>
    </Shielded>
  );
}

function namesOf(state: AssetCardState): { code: string | null; name: string | null } {
  if (state.kind === 'ready') return state.asset;
  return state.kind === 'short' ? state : { code: null, name: null };
}

function captionOf(state: ShownAsset): string {
  const { category = null, lastScan = null } = state.kind === 'ready' ? state.asset : {};
  const parts = [namesOf(state).name, category, lastScan && READ_BY[lastScan.method]];
  return parts.filter((part) => part?.trim()).join(' · ');
}
