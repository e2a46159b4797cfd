import { useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetTagsDocument } from '../../../api/operations/works/assets';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { useTill } from '../../../ui/navigation/till';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { CensusPlaceView } from '../census/census-place-view';
import { censusCaption, censusCounts, withFound, type CensusCounts } from '../census/census';
import { AssetScanner } from '../scanner/asset-scanner';
import { Shielded } from '../shielded';
import { useScanSession } from './use-scan-session';
import type { ScanMode } from './scan-state';

/** Reads one asset after the other: to open it, or to take down where it is. */
export function AssetScanScreen({ mode }: { mode: ScanMode }) {
  const { locationId } = useTill();
  const navigation = usePosNavigation();
  const { state, read, scanOn, giveUp } = useScanSession(locationId, mode);
  const [counts, found] = useCensusCounts(locationId, mode === 'census');
  const [saved, setSaved] = useState<string | null>(null);

  if (state.kind === 'place') {
    const { asset, method } = state;
    return (
      <Shielded key="place" shown="place">
        <CensusPlaceView
          asset={asset}
          method={method}
          caption={censusCaption(counts)}
          onSaved={() => {
            found(asset.id);
            setSaved(`${asset.code || asset.name || 'Bene'} salvato`);
            scanOn();
          }}
          onCancel={scanOn}
        />
      </Shielded>
    );
  }
  return (
    <Shielded key="scanner" shown="scanner">
      <Screen belowBar>
        <AssetScanner
          paused={state.kind !== 'scanning'}
          title={saved === null ? undefined : 'Inquadra il prossimo'}
          subtitle={state.kind === 'resolving' ? 'Cerco il bene…' : undefined}
          notice={saved === null ? undefined : { text: saved }}
          onScan={(code, method) => {
            setSaved(null);
            void read(code, method);
          }}
          onTyping={giveUp}
          onClose={() => navigation.goBack()}
        />
        <PosDialog
          visible={state.kind === 'alert'}
          title={state.kind === 'alert' ? state.title : ''}
          text={state.kind === 'alert' ? state.text : ''}
          onDismiss={scanOn}
          cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={scanOn} />}
        />
      </Screen>
    </Shielded>
  );
}

/** How far the census is; null until the cloud has said, and without a network. */
function useCensusCounts(locationId: string, enabled: boolean): [CensusCounts | null, (assetId: string) => void] {
  const { state } = useRemoteQuery(enabled ? locationId : null, async () =>
    censusCounts((await executeGraphql(PosAssetTagsDocument, { locationId })).assets),
  );
  const [foundIds, setFoundIds] = useState<readonly string[]>([]);
  const counts = state.status === 'ready' ? foundIds.reduce(withFound, state.data) : null;
  return [counts, (assetId) => setFoundIds((before) => [...before, assetId])];
}
