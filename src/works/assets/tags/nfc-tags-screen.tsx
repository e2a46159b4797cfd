import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosAssetTagsDocument } from '../../../api/operations/works/assets';
import { nfc } from '../../../platform/nfc';
import { hasPermission } from '../../../store/permissions/active-permissions';
import { workErrorText } from '../../../sync/refusals/work-error-text';
import { useTill } from '../../../ui/navigation/till';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { useStored } from '../../../ui/use-stored';
import { addressesOnTags, untaggedAssets } from '../../data/tags/untagged-assets';
import { MessagePage } from '../message-page';
import { TagQueueView } from './tag-queue-view';
import { TagSetup } from './tag-setup';

/** Writes the address of each asset on a tag of its own. */
export function NfcTagsScreen() {
  const { locationId } = useTill();
  const mayWrite = useStored((db) => hasPermission(db, locationId, 'fleet.write'), [locationId]);
  const isOn = useNfcIsOn();
  const { state, refetch } = useRemoteQuery(mayWrite && isOn ? locationId : null, async () => {
    const { assets } = await executeGraphql(PosAssetTagsDocument, { locationId });
    return { items: untaggedAssets(assets), inUse: addressesOnTags(assets) };
  });
  /** What the queue was started with. */
  const [started, setStarted] = useState<Omit<Parameters<typeof TagQueueView>[0], 'locationId'> | null>(null);

  if (started) return <TagQueueView {...started} locationId={locationId} />;
  if (!mayWrite) {
    return <MessagePage text="Scrivere i tag è un gesto dell’ufficio: serve il permesso sui beni." />;
  }
  if (isOn === null) return <MessagePage text="Controllo l’NFC del telefono…" />;
  if (!isOn) return <MessagePage text="Questo dispositivo non ha l’NFC, o è spento nelle impostazioni." />;
  if (state.status === 'loading') return <MessagePage text="Cerco i beni senza tag…" />;
  if (state.status === 'error') {
    return <MessagePage text={workErrorText(state.error)} onRetry={() => void refetch()} />;
  }
  const { items, inUse } = state.data;
  if (items.length === 0) return <MessagePage text="Tutti i beni hanno già il tag." />;
  return <TagSetup items={items} onStart={(lock) => setStarted({ items, inUse, lock })} />;
}

/** Null until the device has said. */
function useNfcIsOn(): boolean | null {
  const [isOn, setOn] = useState<boolean | null>(null);
  useEffect(() => {
    nfc.isOn().then(setOn, () => setOn(false));
  }, []);
  return isOn;
}
