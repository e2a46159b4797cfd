import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BarSourcesBinding } from '../../../../src/accounts/bar/bar-sources';
import type { PreBillAlert } from '../../../../src/print/pre-bills/pre-bill-alert';
import { AlertAreasProvider, type AlertAreas } from '../../../../src/shell/alerts/alert-areas';
import { AlertPill } from '../../../../src/shell/alerts/pill/alert-pill';
import { AppBar } from '../../../../src/shell/app-bar/app-bar';
import type { LocalDb } from '../../../../src/store/local-db';
import type { SyncEngine } from '../../../../src/sync/engine/sync-engine';
import type { AlertEntry } from '../../../../src/ui/alerts/alert-entry';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { Observed } from '../../../../src/ui/kit/observed';
import { PosDialog } from '../../../../src/ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { Samples } from './samples';

const nothing = () => {};
const nobody = () => null;

const SILENT: AlertAreas = {
  syncEverything: async () => ({ message: null, layout: null }),
  useUnregisteredCardAlert: nobody,
  useUnsettledJobsAlert: nobody,
  subscribePreBillAlert: () => nothing,
  currentPreBillAlert: nobody,
  acknowledgeSkippedPreBills: nothing,
  getHubDeps: nobody,
  subscribeHubService: () => nothing,
  readClockSkewMs: nobody,
  useWorkAlertSummary: nobody,
  workAlertLines: () => [],
  deadlineText: () => '',
  WorkQueuePanel: nobody,
};

const CARDS: AlertEntry = {
  id: 'unregistered-card',
  label: '3 carte non registrate',
  count: 3,
  severity: 'danger',
  icon: 'credit-card',
  detail: <PosText>Pagamento con carta riuscito ma non registrato — Ordine 12, €86,50 delle 20:15</PosText>,
};

/** Gone once the operator has taken note of it. */
function preBill(): Partial<AlertAreas> {
  const alert = new Observed<PreBillAlert | null>({
    label: 'Preconto non stampato',
    text: 'Il preconto del DDT non è uscito: questa sede non ha il reparto «Preconto».',
    acknowledge: true,
  });
  return {
    subscribePreBillAlert: alert.subscribe,
    currentPreBillAlert: alert.get,
    acknowledgeSkippedPreBills: () => alert.set(null),
  };
}

const HUB: Partial<AlertAreas> = {
  getHubDeps: () => ({
    db: {} as LocalDb,
    ledger: { failed: () => [{ id: 'r1', kind: 'receipt', amountCents: 1250, jobAt: null, error: 'previous_day' }] },
    queue: { snapshot: () => ({ paused: false, fiscal: { waiting: 2, unreachable: true } }) },
    fiscalPrinters: [{ id: 'rt', name: 'Banco', enabled: true }],
    printerReadings: () => [],
    fiscalTrouble: () => null,
  }),
  subscribeHubService: (listener) => {
    listener();
    return nothing;
  },
  readClockSkewMs: () => 240_000,
};

const WORKS: Partial<AlertAreas> = {
  useWorkAlertSummary: () => ({
    toClose: 2,
    blocked: false,
    deadlineAt: null,
    timeZone: 'Europe/Rome',
    queueIssues: 1,
  }),
  workAlertLines: () => [
    {
      id: 'work-queue',
      label: '1 gesto da sistemare',
      detail: 'Alcuni gesti sugli interventi non sono partiti: guardali e ritenta.',
      severity: 'warning',
      target: 'queue',
    },
    {
      id: 'work-to-close',
      label: '2 interventi da chiudere',
      detail: 'Tocca per aprire Interventi › Oggi.',
      severity: 'warning',
      target: 'today',
    },
  ],
  WorkQueuePanel: ({ visible, onDismiss }) => (
    <PosDialog
      visible={visible}
      title="Da sincronizzare"
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" color="neutral" variant="outlined" onPress={onDismiss} />}
    />
  ),
};

const OFFLINE: Partial<AlertAreas> = {
  syncEverything: async () => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    return { message: 'Catalogo non aggiornato: nessuna risposta', layout: null };
  },
};

const SAMPLES: Record<string, { areas: Partial<AlertAreas>; online?: boolean }> = {
  Tutti: { areas: { useUnregisteredCardAlert: () => CARDS, ...preBill(), ...HUB, ...WORKS, ...OFFLINE } },
  'Senza rete': { areas: OFFLINE },
  'Una sola cosa': { areas: preBill(), online: true },
  Niente: { areas: {}, online: true },
};

function Sample({ areas, online = false }: (typeof SAMPLES)[string]) {
  const [all] = useState({ ...SILENT, ...areas });
  const [engine] = useState(() => {
    const status = { online, contacted: true, pending: 4, flagged: 0, lastAttemptAt: null, lastError: null };
    return { status: () => status, subscribe: () => nothing } as unknown as SyncEngine;
  });
  return (
    <AlertAreasProvider areas={all}>
      <BarSourcesBinding context="Cassa 1" db={{} as LocalDb} engine={engine} locationId="qui" />
      <AppBar leading="menu" title="Sala" context="Cassa 1 · Osteria del Porto" status={<AlertPill />} />
    </AlertAreasProvider>
  );
}

export function Alerts() {
  return (
    <Samples
      names={Object.keys(SAMPLES)}
      draw={(name) => (
        <View style={styles.fill}>
          <Sample key={name} {...SAMPLES[name]!} />
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
