import { useEffect, useState, type ReactNode } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { PosButton } from '../../../src/ui/kit/controls/pos-button';
import { PosTextInput } from '../../../src/ui/kit/controls/pos-text-input';
import { PosDialog } from '../../../src/ui/kit/surfaces/pos-dialog';
import { Screen } from '../../../src/ui/kit/surfaces/screen';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { spacing } from '../../../src/ui/kit/theme';
import { useLeaveGuard } from '../../../src/ui/navigation/leave-guard';
import { useOpenCustomer } from '../../../src/ui/navigation/open-customer';
import { setBarContext, usePosNavigation } from '../../../src/ui/navigation/use-pos-navigation';
import type { PosScreens } from '../../../src/ui/routes/pos-screens';

const ROWS = Array.from({ length: 5000 }, (_, row) => `Riga ${row + 1}`);

interface PageProps {
  name: string;
  facts: object;
  children?: ReactNode;
}

/** Stands where a real screen would: it shows what it was given, remembers taps, and leads on to the others. */
function Page({ name, facts, children }: PageProps) {
  const navigation = usePosNavigation();
  const openCustomer = useOpenCustomer();
  const [taps, setTaps] = useState(0);
  const [broken, setBroken] = useState(false);
  if (broken) throw new Error(`${name} si è rotta`);
  const register = { screen: 'Register', params: { orderId: 't12' } } as const;
  return (
    <Screen belowBar padded style={styles.page}>
      <PosText>
        {name} {JSON.stringify(facts)}
      </PosText>
      <View style={styles.buttons}>
        <PosButton label={`Toccato ${taps}`} variant="soft" onPress={() => setTaps(taps + 1)} />
        <PosButton label="Tavolo 12" onPress={() => navigation.navigate('Service', register)} />
        <PosButton label="Riepilogo" onPress={() => navigation.navigate('OrderSummary', { orderId: 't12' })} />
        <PosButton label="Cliente" onPress={() => openCustomer(`c${taps}`)} />
        <PosButton label="Mansione" onPress={() => navigation.navigate('WorkCreate', { kind: 'task' })} />
        <PosButton label="Sala" onPress={() => navigation.popTo('Service', { screen: 'Floor' })} />
        <PosButton label="Rompi" color="error" onPress={() => setBroken(true)} />
      </View>
      {children}
      <FlatList data={ROWS} renderItem={({ item }) => <PosText style={styles.row}>{item}</PosText>} />
    </Screen>
  );
}

const page = (name: string) => (facts: object) => <Page name={name} facts={facts} />;

function Register(facts: { orderId: string | null }) {
  const navigation = usePosNavigation();
  const [details, setDetails] = useState(false);
  useEffect(() => {
    const title = facts.orderId === 't12' ? 'Tavolo 12 terrazza sul mare' : 'Banco';
    setBarContext(navigation, title, '4 coperti · Sala interna', () => setDetails(true));
  }, [navigation, facts.orderId]);
  return (
    <Page name="Cassa" facts={facts}>
      <PosDialog
        title="Dettagli"
        visible={details}
        cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={() => setDetails(false)} />}
      />
    </Page>
  );
}

function Floor(facts: object) {
  const navigation = usePosNavigation();
  useEffect(() => {
    navigation.setOptions({ headerRight: () => <PosButton icon="calendar" label="Prenotazioni" variant="text" /> });
  }, [navigation]);
  return <Page name="Sala" facts={facts} />;
}

function WorkCreate(facts: object) {
  const [title, setTitle] = useState('');
  const [leave, setLeave] = useState<(() => void) | null>(null);
  useLeaveGuard(title !== '', (held) => setLeave(() => held));
  return (
    <Page name="Nuovo" facts={facts}>
      <PosTextInput accessibilityLabel="Titolo" value={title} onChangeText={setTitle} />
      <PosDialog
        title="Uscire senza salvare?"
        visible={leave !== null}
        actions={
          <PosButton
            label="Esci"
            color="error"
            onPress={() => {
              setLeave(null);
              leave?.();
            }}
          />
        }
        cancel={<PosButton label="Continua" variant="outlined" color="neutral" onPress={() => setLeave(null)} />}
      />
    </Page>
  );
}

/** Every screen but the home and those of the works that are opened from others. */
export const SCREENS: PosScreens = {
  Floor,
  Register,
  WorkCreate,
  Orders: page('Ordini'),
  OrderSummary: page('Riepilogo'),
  Takeaway: page('Asporto'),
  Delivery: page('Domicilio'),
  Hub: page('Hub'),
  FiscalClose: page('Chiusura'),
  Calls: page('Chiamate'),
  Work: page('Interventi'),
  WorkChecklists: page('Checklist'),
  Customers: page('Clienti'),
  Customer: page('Cliente'),
  Documents: page('Documenti'),
  Document: page('Documento'),
};

const styles = StyleSheet.create({
  page: { gap: spacing.sm },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  row: { paddingVertical: spacing.sm },
});
