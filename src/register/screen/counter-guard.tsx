import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { canOpenCounter } from '../../orders/counter-orders';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';

export interface CounterGuardProps {
  db: LocalDb;
  orderId: string | null;
  children: ReactNode;
}

/** Lets only those to the counter who may open it. Whoever was led to an order has been let in already. */
export function CounterGuard({ db, orderId, children }: CounterGuardProps) {
  const locationId = orderId === null ? readSelectedLocationId(db) : null;
  return locationId === null || canOpenCounter(db, locationId) ? children : <CounterClosed />;
}

function CounterClosed() {
  const navigation = usePosNavigation();
  return (
    <Screen belowBar padded>
      <View style={styles.centre}>
        <PosText weight="medium">Il tuo profilo non può aprire il Banco.</PosText>
        <PosText tone="muted">Chiedi a un responsabile di darti «Vedere Banco».</PosText>
        <PosButton
          label="Torna alla Home"
          variant="outlined"
          color="neutral"
          onPress={() => navigation.popTo('Home')}
        />
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.sm },
});
