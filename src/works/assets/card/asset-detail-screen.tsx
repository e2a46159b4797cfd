import { useEffect, useState } from 'react';
import type { PermissionKey } from '../../../domain/permission-keys';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { scanLaneOf } from '../../../sync/outbox/lanes';
import { hasUnsettledCommands } from '../../../sync/outbox/queue/outbox-queries';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { DetailScreen, type DetailScreenProps } from '../../../ui/pages/detail/detail-screen';
import { useStored } from '../../../ui/use-stored';
import { useOnReturn } from '../../planning/form/page/use-on-return';
import { chosenPlaceText } from '../census/census';
import { CensusPlaceView } from '../census/census-place-view';
import { MessagePage } from '../message-page';
import { Shielded } from '../shielded';
import type { AssetCardState } from './asset-card-state';
import { AssetCards } from './asset-cards';
import { useAssetCard, useAssetHistory } from './use-asset-card';

type ShownAsset = Extract<AssetCardState, { kind: 'ready' | 'short' }>;

const READ_BY: Record<string, string> = { QR: 'letto con il QR', NFC: 'letto con il tag NFC' };

/** Where an asset is, what happens to it next and what has happened so far. */
export function AssetDetailScreen({ assetId }: { assetId: string }) {
  const { locationId } = useTill();
  const permissions = useStored((db) => readPermissions(db, locationId), [locationId]);
  const timeZone = useStored((db) => readLocationTimeZone(db, locationId), [locationId]);
  const mayAny = (...keys: PermissionKey[]) => keys.some((key) => permissions.includes(key));
  const navigation = usePosNavigation();
  const [isPlacing, setPlacing] = useState(false);
  const [placed, setPlaced] = useState<{ scanId: string; at: string } | null>(null);
  const isOnItsWay = useStored(
    (db) => placed !== null && hasUnsettledCommands(db, scanLaneOf(placed.scanId)),
    [placed],
  );
  const [returns, setReturns] = useState(0);
  // Somebody may have reported a fault meanwhile.
  useOnReturn(() => setReturns(returns + 1));
  /** The cloud has something new to tell with each. */
  const version = JSON.stringify([returns, placed !== null && !isOnItsWay]);
  const { state, refetch } = useAssetCard(locationId, assetId, version, mayAny('fleet.read'));
  const history = useAssetHistory(locationId, state.kind === 'ready' ? assetId : null, version);

  const { code, name } = namesOf(state);
  const title = code || name || undefined;
  useEffect(() => navigation.setOptions({ title }), [navigation, title]);

  if (state.kind === 'loading') return <MessagePage text="Carico il bene…" />;
  if (state.kind === 'failed') return <MessagePage text={state.text} onRetry={() => void refetch()} />;
  if (isPlacing) {
    return (
      <Shielded key="place" shown="place">
        <CensusPlaceView
          asset={{ id: assetId, code, name }}
          method="manual"
          caption={name ?? undefined}
          onSaved={(scanId, choice) => {
            setPlaced({ scanId, at: chosenPlaceText(choice) });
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
            isMain: true,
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
        hint={
          placed && (
            <PosText tone="success">
              {isOnItsWay ? 'Collocazione salvata: parte appena c’è rete.' : 'Collocazione salvata.'}
            </PosText>
          )
        }
      >
        {caption !== '' && (
          <PosText variant="caption" tone="muted">
            {caption}
          </PosText>
        )}
        {state.kind === 'ready' ? (
          <AssetCards asset={state.asset} placedAt={placed?.at ?? null} history={history} timeZone={timeZone} />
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
