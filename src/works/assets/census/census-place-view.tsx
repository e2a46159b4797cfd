import { useState } from 'react';
import { workCapabilities } from '../../../domain/works/capabilities';
import { log } from '../../../platform/log';
import { readPermissions } from '../../../store/permissions/active-permissions';
import { readBusinessId, readKnownLocations } from '../../../store/settings/session-identity';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import { useStored } from '../../../ui/use-stored';
import { useFieldOnline } from '../../data/on-device/use-field-online';
import { useWorkGestures } from '../../data/on-device/use-work-gestures';
import { CustomerAddressPicker } from '../../planning/customers/picker/customer-address-picker';
import type { ReadMethod } from '../scanner/code-reader';
import { Shielded } from '../shielded';
import { hereNowAvailable, nearestLabel, saveCensus, type CensusChoice } from './census';
import { Choice } from './choice-card';
import { useNearestAddress } from './use-nearest-address';

interface CensusPlaceViewProps {
  asset: { id: string; code: string | null; name: string | null };
  /** How the asset was identified. */
  method: ReadMethod;
  caption?: string;
  /** With the scan behind which the place travels to the cloud. */
  onSaved: (scanId: string, choice: CensusChoice) => void;
  onCancel: () => void;
}

const EMPTY_OFFLINE =
  'Senza rete su questo telefono non ci sono clienti: scegli il magazzino, oppure riprova con la rete.';

/** Takes down where an asset is, with a network or without one. */
export function CensusPlaceView({ asset, method, caption, onSaved, onCancel }: CensusPlaceViewProps) {
  const { locationId } = useTill();
  const online = useFieldOnline();
  const gestures = useWorkGestures(locationId, useStored(readBusinessId) ?? '');
  const here = useNearestAddress(locationId, online);
  const { officeCustomers } = useStored((db) => workCapabilities(readPermissions(db, locationId)), [locationId]);
  const [chosen, setChosen] = useState<CensusChoice | null>(null);
  const [isPicking, setPicking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);

  const { fix, nearest } = here;
  const hereNow: CensusChoice | null = nearest && { kind: 'hereNow', address: nearest };
  // Whoever scans an asset mostly stands beside it.
  const choice = chosen ?? hereNow;
  const siteName = useStored(readKnownLocations).find(({ id }) => id === locationId)?.name;

  function stopPicking(why: string | null): void {
    setPicking(false);
    setProblem(why);
  }
  function choose(place: CensusChoice): void {
    setChosen(place);
    stopPicking(null);
  }

  function save(): void {
    if (!choice) return;
    let scanId: string;
    try {
      scanId = saveCensus(gestures, { assetId: asset.id, method, fix: fix ?? null, choice });
    } catch (error) {
      log.error('censimento: non salvato', error);
      return setProblem('Non sono riuscito a salvare: riprova.');
    }
    onSaved(scanId, choice);
  }

  return (
    // A place that is found by itself is chosen at once: nobody may save it before they could read it.
    <Shielded shown={nearest?.id ?? 'nowhere'}>
      <DetailScreen
        centered
        hint={
          problem && (
            <PosText tone="danger" accessibilityRole="alert">
              {problem}
            </PosText>
          )
        }
        actions={[
          { label: 'Annulla', onPress: onCancel },
          {
            label: 'Salva',
            isMain: true,
            disabledReason: choice ? null : 'Scegli dove si trova il bene',
            onPress: save,
          },
        ]}
      >
        <PosText variant="display" weight="bold">
          {asset.code || asset.name}
        </PosText>
        {caption && (
          <PosText variant="caption" tone="muted">
            {caption}
          </PosText>
        )}
        <PosText variant="title" accessibilityRole="header">
          Dove si trova adesso?
        </PosText>
        <Choice
          icon="locate-fixed"
          title="Qui, adesso"
          hint={hereNowHint(here, online)}
          selected={choice?.kind === 'hereNow'}
          onPress={hereNow && hereNowAvailable(fix, online) ? () => choose(hereNow) : null}
        />
        <Choice
          icon="warehouse"
          title="In magazzino"
          hint={siteName ? `Magazzino · ${siteName}` : 'In sede'}
          selected={choice?.kind === 'site'}
          onPress={() => choose({ kind: 'site' })}
        />
        <Choice
          icon="search"
          title={choice?.kind === 'customer' ? choice.label : 'Cerca un cliente'}
          hint={choice?.kind === 'customer' ? 'Tocca per cambiare' : 'Se non è qui vicino'}
          selected={choice?.kind === 'customer'}
          trailingIcon="chevron-right"
          onPress={() => setPicking(true)}
        />
        <PosText variant="caption" tone="muted">
          Si fa un po’ alla volta, anche in più giorni e da più persone.
        </PosText>
        {isPicking && (
          <CustomerAddressPicker
            office={officeCustomers}
            emptyOfflineText={EMPTY_OFFLINE}
            onPick={({ id, displayName }, addressId) =>
              choose({ kind: 'customer', customerId: id, addressId, label: displayName })
            }
            onProblem={stopPicking}
            onClose={() => stopPicking(null)}
          />
        )}
      </DetailScreen>
    </Shielded>
  );
}

function hereNowHint({ fix, nearest }: ReturnType<typeof useNearestAddress>, online: boolean): string {
  if (fix === undefined) return 'Cerco la tua posizione…';
  if (!online) return 'Senza rete non so chi è il cliente più vicino';
  if (fix === null) return 'Posizione non disponibile';
  return nearest ? `Il cliente più vicino: ${nearestLabel(nearest)}` : 'Nessun cliente con coordinate qui vicino';
}
