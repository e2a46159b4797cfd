import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../../../src/ui/kit/controls/pos-text-input';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { DetailCard, DetailField, StatTile } from '../../../../src/ui/pages/detail/detail-card';
import { DetailScreen, type DetailScreenProps } from '../../../../src/ui/pages/detail/detail-screen';
import { SegmentedTabs } from '../../../../src/ui/pages/segmented-tabs';
import { Samples } from './samples';

const nothing = () => {};

const CARD = (
  <DetailCard title="Dati fiscali">
    <DetailField label="Ragione sociale" value="Precipitevolissimevolmente Mario De Rossi e figli s.n.c." />
    <DetailField label="Partita IVA" value="01234567890" />
    <PosTextInput accessibilityLabel="Nota" placeholder="Nota" />
  </DetailCard>
);
const STATS = (
  <View style={{ flexDirection: 'row', gap: 8 }}>
    <StatTile label="Da fatturare" value="€ 12.345,67" />
    <StatTile label="Ordini" value="128" />
  </View>
);
const LONG = Array.from({ length: 6 }, (_, index) => <View key={index}>{CARD}</View>);
const TABS = [
  { id: 'now', label: 'Adesso' },
  { id: 'documents', label: 'Documenti', count: 3 },
];
const HINT = <PosText tone="muted">Il documento parte appena torna la rete.</PosText>;

const SAMPLES: Record<string, DetailScreenProps> = {
  'Due colonne': {
    top: <SegmentedTabs tabs={TABS} value="now" onChange={nothing} />,
    side: [<View key="stats">{STATS}</View>, <View key="card">{CARD}</View>],
    children: LONG,
    hint: HINT,
    keyboardAware: true,
    actions: [
      { label: 'Elimina', leadingIcon: 'trash-2', onPress: nothing },
      { label: 'Emetti fattura', isMain: true, disabledReason: 'manca il codice destinatario' },
    ],
  },
  'Una colonna': { children: CARD, actions: [{ label: 'Precipitevolissimevolmente', onPress: nothing }] },
  Centrata: { centered: true, top: HINT, side: HINT, children: LONG, hint: HINT },
  'Senza piede': { side: CARD, children: STATS, actions: [] },
};

export function Details() {
  return (
    <Samples
      names={Object.keys(SAMPLES)}
      draw={(name) => (
        <View style={styles.fill}>
          <DetailScreen key={name} {...SAMPLES[name]} />
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
