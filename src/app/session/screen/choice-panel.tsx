import type { ReactNode } from 'react';
import { ActivityIndicator } from 'react-native';
import { unknownTxs } from '../../../card/ledger/card-tx';
import { menuChannelsSummary } from '../../../store/session/session-menus';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors } from '../../../ui/kit/theme';
import { changeBlockedReason } from '../choice/blocked-reasons';
import type { ChoiceView } from '../choice/choice-view';
import type { ChoiceSection as Section } from '../choice/session-choice';
import { askAgain, leaveWithoutTill } from '../steps/begin-choice';
import { choose, chooseCardTerminal, toggleSection } from '../steps/choose-device';
import { chooseBusiness, chooseLocation } from '../steps/choose-place';
import { confirmChoice } from '../steps/confirm-choice';
import type { ChooserState, SessionChooser } from '../steps/session-chooser';
import { CardTerminalSection } from './card-terminal-section';
import { ChoiceSection, ChoiceTile } from './choice-section';

interface ChoicePanelProps {
  chooser: SessionChooser;
  state: ChooserState;
  view: ChoiceView;
  onDiagnostics?: () => void;
}

export function ChoicePanel({ chooser, state, view, onDiagnostics }: ChoicePanelProps) {
  const { offer, locationId } = state;
  const { noTillAt, handheld } = view;
  const business = state.businesses.find(({ id }) => id === state.businessId);
  const location = state.locations.find(({ id }) => id === locationId);

  return (
    <Stack gap="md">
      <ChoiceSection
        title="Business"
        summary={business?.name ?? 'Scegli attività'}
        {...(state.businesses.length === 1 && business ? {} : toggles(chooser, state, 'business'))}
      >
        {state.businesses.map(({ id, name }) => (
          <ChoiceTile
            key={id}
            label={name}
            selected={id === state.businessId}
            onPress={() => void chooseBusiness(chooser, id)}
          />
        ))}
      </ChoiceSection>
      <ChoiceSection
        title="Sede"
        summary={location?.name ?? 'Scegli sede'}
        {...(state.locations.length === 1 && location ? {} : toggles(chooser, state, 'location'))}
      >
        {state.locations.length === 0 && <PosText tone="muted">Nessuna sede disponibile per questo business.</PosText>}
        {state.locations.map(({ id, name }) => (
          <ChoiceTile
            key={id}
            label={name}
            selected={id === locationId}
            disabledReason={blockedReason(state, state.savedLocationId, id)}
            onPress={() => void chooseLocation(chooser, id)}
          />
        ))}
      </ChoiceSection>
      {noTillAt === null && (
        <>
          <TillSection {...{ chooser, state, view }} />
          {!view.hubOnly && <MenuSection {...{ chooser, state, view }} />}
          {!handheld && (
            <CardTerminalSection
              row={view.cardRow}
              cardTerminals={offer.cardTerminals}
              hasUnclearCharges={unknownTxs(chooser.db).length > 0}
              {...toggles(chooser, state, 'card')}
              onChoose={(posId) => chooseCardTerminal(chooser, posId)}
              onDiagnostics={onDiagnostics}
            />
          )}
        </>
      )}
      <WayOn {...{ chooser, state, view }} />
    </Stack>
  );
}

const toggles = (chooser: SessionChooser, { open }: ChooserState, section: Section) => ({
  open: open[section],
  onToggle: () => toggleSection(chooser, section),
});

const blockedReason = ({ online, locationGone }: ChooserState, savedId: string | null, optionId: string) =>
  changeBlockedReason({ online, savedIsGone: locationGone, savedId, optionId });

type PartProps = Pick<ChoicePanelProps, 'chooser' | 'state' | 'view'>;

function WayOn({ chooser, state, view: { noTillAt, needsCloud, confirmReason } }: PartProps) {
  if (noTillAt) {
    return <PosButton label="Continua" shape="pill" onPress={() => leaveWithoutTill(chooser, noTillAt.locationId)} />;
  }
  if (needsCloud) {
    return (
      <>
        <PosText tone="danger">{confirmReason}</PosText>
        <PosButton label="Riprova" shape="pill" onPress={() => void askAgain(chooser)} />
      </>
    );
  }
  return (
    <PosButton
      label="Conferma"
      shape="pill"
      disabledReason={state.busy ? 'Prendo la cassa…' : confirmReason}
      onPress={() => void chooser.run('Conferma', () => confirmChoice(chooser))}
    />
  );
}

/** The till to be, or on a handheld the one to serve. */
function TillSection({ chooser, state, view }: PartProps) {
  const { handheld, terminal } = view;
  const section = handheld ? 'mother' : 'till';
  const { tills } = state.offer;
  // A terminal saved in the other mode was never this choice.
  const savedId = handheld === (state.savedMode === 'handheld') ? state.savedTerminalId : null;
  const isSingle = !handheld && tills.length === 1 && terminal !== null;
  return (
    <ChoiceSection
      title={handheld && tills.length > 0 ? 'Palmare di' : 'Cassa'}
      summary={terminal?.name ?? 'Scegli cassa'}
      {...(isSingle ? {} : toggles(chooser, state, section))}
      {...(view.tillsLoading && { open: true })}
    >
      <Offered
        state={state}
        loading={view.tillsLoading}
        none="Nessuna cassa nel catalogo di questa sede."
        count={tills.length}
      >
        {tills.map(({ id, name, code }) => (
          <ChoiceTile
            key={id}
            label={name}
            caption={code}
            selected={id === terminal?.id}
            disabledReason={blockedReason(state, savedId, id)}
            onPress={() => choose(chooser, section, id)}
          />
        ))}
      </Offered>
    </ChoiceSection>
  );
}

function MenuSection({ chooser, state, view: { menu, tillsLoading } }: PartProps) {
  const { menus } = state.offer;
  return (
    <ChoiceSection
      title="Menu"
      summary={menu ? `${menu.name} — ${menuChannelsSummary(menu)}` : 'Scegli menu'}
      {...(menus.length === 1 && menu ? {} : toggles(chooser, state, 'menu'))}
    >
      <Offered state={state} loading={tillsLoading} none="Nessun menu pubblicato in questa sede." count={menus.length}>
        {menus.map((option) => (
          <ChoiceTile
            key={option.id}
            label={option.name}
            caption={menuChannelsSummary(option)}
            selected={option.id === menu?.id}
            onPress={() => choose(chooser, 'menu', option.id)}
          />
        ))}
      </Offered>
    </ChoiceSection>
  );
}

interface OfferedProps {
  state: ChooserState;
  loading: boolean;
  count: number;
  /** What to say when the location has none. */
  none: string;
  children: ReactNode;
}

function Offered({ state, loading, count, none, children }: OfferedProps) {
  if (loading) return <ActivityIndicator color={colors.primary} accessibilityLabel="Caricamento casse…" />;
  if (state.locationId === null) return <PosText tone="muted">Scegli una sede prima.</PosText>;
  return count === 0 ? <PosText tone="muted">{none}</PosText> : children;
}
