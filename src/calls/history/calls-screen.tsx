import { useState } from 'react';
import { readCallHistory, type CallRecord } from '../../store/calls/call-history';
import type { LocalDb } from '../../store/local-db';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { useStored } from '../../ui/use-stored';
import { CallActions } from '../incoming/call-actions';
import { ConnectionCard } from './connection-card';
import { HistoryRow } from './history-row';
import { PairingDialog } from './pairing-dialog';

export function CallsScreen() {
  const calls = useStored(readCalls);
  const [pairing, setPairing] = useState(false);
  const [picked, setPicked] = useState<CallRecord | null>(null);
  const close = () => setPicked(null);

  return (
    <>
      <ListScreen
        notice={<ConnectionCard onPair={() => setPairing(true)} />}
        data={calls}
        keyExtractor={({ id }) => id}
        renderRow={(call) => <HistoryRow call={call} onPress={() => setPicked(call)} />}
        empty={{ icon: 'phone', title: 'Nessuna chiamata registrata.' }}
      />
      <PairingDialog visible={pairing} onDismiss={() => setPairing(false)} />
      <PosDialog
        visible={picked !== null}
        title="Chiamata"
        onDismiss={close}
        cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
      >
        {picked && <CallActions phoneNumber={picked.phoneNumber} callerName="" onNavigated={close} />}
      </PosDialog>
    </>
  );
}

const readCalls = (db: LocalDb) => readCallHistory(db);
