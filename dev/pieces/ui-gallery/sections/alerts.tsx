import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AlertPill } from '../../../../src/shell/alerts/pill/alert-pill';
import { AppBar } from '../../../../src/shell/app-bar/app-bar';
import type { AlertEntry } from '../../../../src/ui/alerts/alert-entry';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { Samples } from './samples';

const CARDS: AlertEntry = {
  id: 'unregistered-card',
  label: '3 carte non registrate',
  count: 3,
  severity: 'danger',
  icon: 'credit-card',
  detail: <PosText>Pagamento con carta riuscito ma non registrato — Ordine 12, €86,50 delle 20:15</PosText>,
};

const PRE_BILL: AlertEntry = {
  id: 'prebill',
  label: 'Preconto non stampato',
  count: 1,
  severity: 'danger',
  icon: 'printer-x',
  detail: <PosText>Il preconto del DDT non è uscito: questa sede non ha il reparto «Preconto».</PosText>,
};

const OFFLINE: AlertEntry = {
  id: 'offline',
  label: 'Senza rete: gli ordini partono appena torna',
  count: 1,
  severity: 'warning',
  icon: 'wifi-off',
  detail: <PosText>La cassa non raggiunge il server. 4 in coda: partono appena torna la rete.</PosText>,
};

const SAMPLES: Record<string, readonly AlertEntry[]> = {
  Tutti: [CARDS, PRE_BILL, OFFLINE],
  'Senza rete': [OFFLINE],
  'Una sola cosa': [PRE_BILL],
  Niente: [],
};

/** Each is gone once the operator has taken note of it. */
function Sample({ entries }: { entries: readonly AlertEntry[] }) {
  const [left, setLeft] = useState(entries);
  const answered = left.map((entry) => ({
    ...entry,
    detail: (
      <>
        {entry.detail}
        <PosButton label="Ho capito" onPress={() => setLeft(left.filter(({ id }) => id !== entry.id))} />
      </>
    ),
  }));
  return (
    <AppBar
      leading="menu"
      title="Sala"
      context="Cassa 1 · Osteria del Porto"
      status={<AlertPill entries={answered} />}
    />
  );
}

export function Alerts() {
  return (
    <Samples
      names={Object.keys(SAMPLES)}
      draw={(name) => (
        <View style={styles.fill}>
          <Sample key={name} entries={SAMPLES[name]!} />
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
