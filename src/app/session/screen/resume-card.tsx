import { StyleSheet, View } from 'react-native';
import { handheldLabel } from '../../../accounts/bar/device-mode';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { AUTH_FIELD_HEIGHT_DP, AUTH_TILL_ICON_DP } from '../../../ui/kit/sizes';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import type { ChoiceView } from '../choice/choice-view';
import { leaveWithoutTill } from '../steps/begin-choice';
import { confirmChoice, leaveSavedTill } from '../steps/confirm-choice';
import type { ChooserState, SessionChooser } from '../steps/session-chooser';

interface ResumeCardProps {
  chooser: SessionChooser;
  state: ChooserState;
  view: ChoiceView;
  offersWork: boolean;
}

/** What this device was last, one tap away. */
export function ResumeCard({ chooser, state, view, offersWork }: ResumeCardProps) {
  const { handheld, terminal, menu, cardRow } = view;
  const nameIn = (places: readonly { id: string; name: string }[], id: string | null) =>
    places.find((place) => place.id === id)?.name;
  const place = [nameIn(state.locations, state.locationId), nameIn(state.businesses, state.businessId)];
  const card = cardRow.kind === 'admin' ? cardRow.label : (cardRow.choice.terminal?.name ?? 'Non configurato');
  const name = terminal?.name ?? '';
  const { locationId } = state;
  const waiting = state.busy ? 'Prendo la cassa…' : state.awaitingPermissions ? view.confirmReason : null;

  return (
    <Stack>
      <Panel style={styles.card}>
        <Row gap="md" center>
          <View style={styles.icon}>
            <PosIcon name="monitor" size="dialogTitle" tone="primary" />
          </View>
          <View style={styles.texts}>
            <PosText variant="title" weight="bold">
              {handheld ? handheldLabel(name) : name}
            </PosText>
            <PosText tone="muted">{place.filter(Boolean).join(' · ')}</PosText>
          </View>
        </Row>
        <View style={styles.facts}>
          <Fact label="Menù" value={menu?.name ?? ''} />
          {!handheld && <Fact label="Pagamenti con carta" value={card} />}
        </View>
      </Panel>
      <PosButton
        label="Apri la cassa"
        disabledReason={waiting}
        onPress={() => void chooser.run('Apri la cassa', () => confirmChoice(chooser))}
        style={styles.open}
      />
      <PosButton
        label="Usa un'altra cassa o sede"
        variant="outlined"
        color="neutral"
        onPress={() => void chooser.run('Cambio di cassa', () => leaveSavedTill(chooser))}
      />
      {offersWork && view.workAccess && locationId !== null && (
        <PosButton
          label="Solo interventi"
          variant="outlined"
          color="neutral"
          onPress={() => leaveWithoutTill(chooser, locationId)}
        />
      )}
    </Stack>
  );
}

const Fact = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.fact}>
    <PosText tone="muted">{label}</PosText>
    <PosText weight="medium" style={styles.value}>
      {value}
    </PosText>
  </View>
);

const styles = StyleSheet.create({
  card: { gap: spacing.md, marginBottom: spacing.sm },
  icon: {
    width: AUTH_TILL_ICON_DP,
    height: AUTH_TILL_ICON_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: shape.card,
    backgroundColor: colors.primaryWash,
  },
  texts: { flex: 1 },
  facts: { gap: spacing.sm, paddingTop: spacing.md, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  fact: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
  value: { flexShrink: 1, textAlign: 'right' },
  open: { height: AUTH_FIELD_HEIGHT_DP },
});
