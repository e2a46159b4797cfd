import { StyleSheet } from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { areWorksHere } from '../../data/pull/works-here';

export function NothingToday() {
  const { locationId } = useTill();
  const userId = useTillAccounts().active?.userId ?? null;
  const areHere = useStored((db) => areWorksHere(db, locationId, userId), [locationId, userId]);
  return (
    <PosText tone="muted" style={styles.nothing}>
      {areHere
        ? 'Niente in programma per oggi.'
        : 'Il tuo programma non è ancora arrivato: compare da solo appena c’è la rete.'}
    </PosText>
  );
}

const styles = StyleSheet.create({ nothing: { padding: spacing.lg, textAlign: 'center' } });
