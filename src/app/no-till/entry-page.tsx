import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTillAccounts } from '../../accounts/session/linked-accounts/till-accounts';
import { readBusinessId, readKnownBusinesses } from '../../store/settings/session-identity';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { ShortPage } from '../root/short-page';
import { ChoiceTile } from '../session/screen/choice-section';
import type { EntryState, Place } from './no-till-entry';

interface EntryPageProps {
  state: EntryState;
  onChoose: (location: Place) => void;
  onElsewhere: () => void;
  onRetry: () => void;
  onLogout: () => void;
}

/** Where somebody without a till says where they work, or learns why they can't. */
export function EntryPage({ state, onLogout, ...steps }: EntryPageProps) {
  return (
    <ShortPage>
      <Header locationName={state.location?.name} />
      <Panel style={styles.panel}>
        <Step {...steps} state={state} />
      </Panel>
      <PosButton label="Esci" variant="outlined" color="neutral" onPress={onLogout} />
    </ShortPage>
  );
}

function Header({ locationName }: { locationName?: string }) {
  const { db } = useTill();
  const { active } = useTillAccounts();
  const businessId = readBusinessId(db);
  const businessName = readKnownBusinesses(db).find(({ id }) => id === businessId)?.name;
  const name = active?.displayName || active?.email;
  if (!name && !businessName) return null;
  return (
    <View>
      {name && (
        <PosText variant="title" weight="bold">
          {name}
        </PosText>
      )}
      {businessName && <PosText tone="muted">{businessName}</PosText>}
      {locationName && (
        <PosText variant="caption" tone="muted">
          {locationName}
        </PosText>
      )}
    </View>
  );
}

const PROBLEMS = {
  locationsUnread: 'Non riesco a leggere le sedi: serve la rete.',
  profileUnread: 'Non riesco a leggere il tuo profilo: serve la rete.',
  notStored: 'Questo dispositivo non riesce a salvare: forse la memoria è piena.',
};

function Step({ state: { step, locations }, onChoose, onElsewhere, onRetry }: Omit<EntryPageProps, 'onLogout'>) {
  if (step === 'loading') return <ActivityIndicator size="large" color={colors.primary} />;
  if (step === 'inside') {
    return (
      <>
        <PosText>Nessuna sezione disponibile per il tuo profilo</PosText>
        {locations.length > 1 && <PosButton label="Cambia sede" onPress={onElsewhere} />}
      </>
    );
  }
  if (step !== 'choice') {
    return (
      <>
        <PosText>{PROBLEMS[step]}</PosText>
        <PosButton label="Riprova" onPress={onRetry} />
      </>
    );
  }
  if (locations.length === 0) return <PosText tone="muted">Nessuna sede disponibile per questo business.</PosText>;
  return (
    <>
      <PosText weight="medium">Sede</PosText>
      {locations.map((location) => (
        <ChoiceTile key={location.id} label={location.name} selected={false} onPress={() => onChoose(location)} />
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.md },
});
