import { useIsFocused } from '@react-navigation/native';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { canOpenCounter } from '../../orders/counter-orders';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { useStored } from '../../ui/use-stored';

export interface CounterGuardProps {
  /** To an order, or to somebody who calls for one. */
  isLedHere: boolean;
  children: ReactNode;
}

/**
 * Lets only those to the counter who may open it. Whoever was led to an order has been let in already, and nobody is turned
 * out in the middle of one.
 */
export function CounterGuard({ isLedHere, children }: CounterGuardProps) {
  const { locationId } = useTill();
  const mayOpen = useStored((db) => canOpenCounter(db, locationId), [locationId]);
  const isAtWork = useIsFocused();
  const [isIn, letIn] = useState(mayOpen);
  if (isIn !== mayOpen && (mayOpen || !isAtWork)) letIn(mayOpen);
  return isLedHere || isIn ? children : <CounterClosed />;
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
