import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { readCallHistory, type CallRecord } from '../../store/calls/call-history';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { CallActions, type CallActionsProps } from '../incoming/call-actions';
import { ConnectionCard } from './connection-card';
import { HistoryRow } from './history-row';
import { PairingDialog } from './pairing-dialog';

interface CallsScreenProps extends Pick<CallActionsProps, 'db' | 'engine'> {
  locationId: string;
}

export function CallsScreen({ db, engine, locationId }: CallsScreenProps) {
  const [calls, setCalls] = useState<readonly CallRecord[]>([]);
  const [pairing, setPairing] = useState(false);
  const [picked, setPicked] = useState<CallRecord | null>(null);
  useFocusEffect(useCallback(() => setCalls(readCallHistory(db)), [db]));
  const close = () => setPicked(null);

  return (
    <>
      <ListScreen
        notice={<ConnectionCard onPair={() => setPairing(true)} />}
        data={calls}
        keyExtractor={({ id }) => id}
        renderRow={(call) => <HistoryRow call={call} db={db} locationId={locationId} onPress={() => setPicked(call)} />}
        extraData={locationId}
        empty={{ icon: 'phone', title: 'Nessuna chiamata registrata.' }}
      />
      <PairingDialog visible={pairing} onDismiss={() => setPairing(false)} />
      <PosDialog
        visible={picked !== null}
        title="Chiamata"
        onDismiss={close}
        cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
      >
        {picked && (
          <CallActions db={db} engine={engine} phoneNumber={picked.phoneNumber} callerName="" onNavigated={close} />
        )}
      </PosDialog>
    </>
  );
}
