import { useState, type ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../src/ui/kit/controls/pos-icon-button';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { ListRow, type ListRowProps } from '../../../../src/ui/pages/list/list-row';
import { ListScreen, type ListScreenProps } from '../../../../src/ui/pages/list/list-screen';
import { Samples } from './samples';

const nothing = () => {};

const ROWS: Omit<ListRowProps, 'onPress'>[] = [
  {
    lead: '12',
    leadTone: 'primary',
    title: 'Tavolo 12',
    sub: '4 coperti · Sala grande',
    right: '€ 86,50',
    right2: '20:15',
  },
  {
    lead: 'MD',
    leadShape: 'circle',
    leadTone: 'info',
    title: 'Precipitevolissimevolmente Mario De Rossi e figli',
    badges: [{ label: 'Da fatturare € 1.240,00', tone: 'primary' }],
    sub: 'P. IVA 01234567890',
    right: '€ 1.234,56',
  },
  {
    lead: '19:45',
    leadTone: 'warning',
    title: 'Asporto',
    badges: [
      { label: 'In ritardo', tone: 'danger' },
      { label: 'Pagato', tone: 'success' },
    ],
    sub: 'La cucina non ha risposto',
    subTone: 'danger',
    sub2: 'Via Garibaldi 14, citofono Precipitevolissimevolmente, scala B, terzo piano',
  },
  { lead: 'N', title: 'Ordine annullato', sub: '', right: '€ 12,00', right2: '', struck: true },
];

const TRAILING: Record<number, ReactElement> = {
  0: <PosIconButton label="Stampa" icon="printer" onPress={nothing} />,
  2: <PosButton label="Manda ora" color="neutral" variant="outlined" onPress={nothing} />,
};

const data = (count: number) => Array.from({ length: count }, (_, index) => index);

function renderRow(index: number) {
  const row = ROWS[index % ROWS.length]!;
  return (
    <ListRow
      {...row}
      title={`${index + 1}. ${row.title}`}
      onPress={index % 4 === 3 ? undefined : nothing}
      trailing={TRAILING[index % 4]}
    />
  );
}

const ROW_LIST = { data: data(40), keyExtractor: String, renderRow };
const EMPTY = {
  ...ROW_LIST,
  data: [],
  empty: { icon: 'users', title: 'Nessun cliente.', text: 'Il primo lo aggiungi da qui.' },
} as const;
const ACTION = { label: 'Nuovo cliente', onPress: nothing };

export function Lists() {
  const [search, setSearch] = useState('');
  const [tab, setTab] = useState('open');
  const filters = {
    tabs: [
      { id: 'open', label: 'Aperti', count: 12 },
      { id: 'closed', label: 'Chiusi' },
      { id: 'all', label: 'Da fatturare' },
    ],
    tab,
    onTab: setTab,
    search: { value: search, onChange: setSearch, placeholder: 'Cerca nome, P. IVA o telefono' },
  };
  const samples: Record<string, ListScreenProps<number>> = {
    Righe: {
      ...ROW_LIST,
      ...filters,
      action: ACTION,
      summary: '40 clienti',
      more: { onPress: nothing, error: 'Il server non risponde.' },
      footNote: 'Gli altri sono in archivio.',
    },
    Contorno: {
      ...ROW_LIST,
      ...filters,
      toolbar: <PosButton label="Oggi" leadingIcon="calendar-days" color="neutral" variant="outlined" />,
      filtersBelow: <PosText style={styles.strip}>Filtri sotto la barra</PosText>,
      notice: <PosText style={styles.strip}>Un avviso sopra le righe</PosText>,
      more: { onPress: nothing, loading: true },
      onRefresh: nothing,
    },
    Carico: { ...ROW_LIST, ...filters, action: ACTION, state: 'loading' },
    Errore: { ...ROW_LIST, ...filters, state: 'error', onRetry: nothing },
    'Errore muto': { ...ROW_LIST, state: 'error', error: { text: 'Il registro delle chiamate è spento.' } },
    Vuoto: { ...EMPTY, ...filters, action: ACTION },
    'Azione spenta': { ...EMPTY, action: { ...ACTION, disabledReason: 'serve il permesso sui clienti' } },
    'Cinquemila righe': { ...ROW_LIST, data: data(5000), summary: '5000 righe' },
  };
  return (
    <Samples
      names={Object.keys(samples)}
      draw={(name) => (
        <View style={styles.fill}>
          <ListScreen key={name} {...samples[name]!} />
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, strip: { padding: 8 } });
