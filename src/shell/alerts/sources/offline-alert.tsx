import { useState, useSyncExternalStore } from 'react';
import { useBarSources } from '../../../accounts/bar/bar-sources';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { syncTill } from '../sync-till';
import { waitingOffline } from './waiting-offline';

const neverChanges = () => () => {};

export function useOfflineAlertEntry(): AlertEntry | null {
  const engine = useBarSources()?.sync?.engine;
  const waiting = useSyncExternalStore(engine?.subscribe ?? neverChanges, () =>
    engine ? waitingOffline(engine.status()) : null,
  );
  if (waiting === null) return null;
  return {
    id: 'offline',
    label: 'Senza rete: gli ordini partono appena torna',
    count: 1,
    severity: 'warning',
    icon: 'wifi-off',
    detail: <OfflineBody waiting={waiting} />,
  };
}

function OfflineBody({ waiting }: { waiting: number }) {
  const sync = useBarSources()?.sync;
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  const retry = async () => {
    if (!sync) return;
    setBusy(true);
    setMessage(null);
    try {
      setMessage((await syncTill(sync.db, sync.engine, sync.locationId)).message);
    } finally {
      setBusy(false);
    }
  };

  return (
    <>
      <PosText>
        La cassa non raggiunge il server.{' '}
        {waiting === 0 ? 'Non c’è niente in coda.' : `${waiting} in coda: partono appena torna la rete.`}
      </PosText>
      {message && <PosText tone="muted">{message}</PosText>}
      <PosButton
        label={busy ? 'Riprovo…' : 'Riprova'}
        disabledReason={busy ? 'sincronizzazione in corso' : undefined}
        onPress={() => void retry()}
      />
    </>
  );
}
