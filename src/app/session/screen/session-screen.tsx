import { useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { BusinessAccess } from '../../../accounts/access/business-access';
import { canSwitchDeviceMode } from '../../../accounts/bar/device-mode';
import { AuthBrandPanel, BrandRow } from '../../../accounts/login/brand-panel';
import { authClient } from '../../../accounts/session/auth';
import { cardTerminalUnusableReason } from '../../../card/card-terminal-usable';
import { NO_DEVICES, type TillDevices } from '../../../links/till-devices';
import { houseWall } from '../../../domain/time/house-zone';
import { log } from '../../../platform/log';
import { runDeviceChecks, type ContractCheckResult } from '../../../store/db/contract-checks';
import { houseNow } from '../../../store/server-clock';
import type { TillSession } from '../../../store/session/till-session';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { useIsLow, useIsWide } from '../../../ui/kit/screen-class';
import { AUTH_CARD_WIDTH_DP } from '../../../ui/kit/sizes';
import { CuedScroll } from '../../../ui/kit/surfaces/cued-scroll';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, fontSize, line, spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import { viewOf, type ChoiceView } from '../choice/choice-view';
import { TerminalInUseDialog } from '../claim/terminal-in-use-dialog';
import { setDeviceMode } from '../steps/choose-device';
import { answerInUse } from '../steps/enter-till';
import type { ChooserState } from '../steps/session-chooser';
import { ChoicePanel } from './choice-panel';
import { DeviceModeSwitch } from './device-mode-switch';
import { LocalChecksDialog } from './local-checks-dialog';
import { ResumeCard } from './resume-card';
import { useSessionChooser } from './use-session-chooser';

interface SessionScreenProps {
  /** What is known already of the rights of whoever signed in. */
  access: BusinessAccess | null;
  /** Off after somebody has left a session: it must not open again by itself. */
  autoConfirm?: boolean;
  devices?: TillDevices;
  /** Whether this app has anything for those who go on with field work alone. */
  offersWork: boolean;
  onReady: (session: TillSession) => void;
  onNoTill: (locationId: string, access: BusinessAccess) => void;
  onLogout: () => void;
}

/** Where a device is told which till it is. */
export function SessionScreen(props: SessionScreenProps) {
  const { db } = useTill();
  const { autoConfirm = true, devices = NO_DEVICES, offersWork, onLogout } = props;
  const [chooser, state] = useSessionChooser(db, devices, autoConfirm, props);
  const [checks, setChecks] = useState<ContractCheckResult[] | null>(null);
  const [diagnosing, setDiagnosing] = useState(false);
  if (!state.hasBegun) return null;
  const view = viewOf(state);
  const { CardScreen } = devices;
  if (diagnosing && CardScreen) {
    const { cardRow } = view;
    const terminal = cardRow.kind === 'admin' ? cardRow.terminal : cardRow.choice.terminal;
    const savedIsGone = cardRow.kind === 'device' && cardRow.choice.savedIsGone;
    return (
      <CardScreen
        terminal={terminal}
        unusableReason={terminal && cardTerminalUnusableReason(terminal)}
        sourceNote={savedIsGone ? 'l’apparecchio scelto a mano non è più nel catalogo della sede' : null}
        onBack={() => setDiagnosing(false)}
      />
    );
  }
  if (state.loading && !view.resumes) {
    return (
      <Screen style={styles.loading}>
        <ActivityIndicator size="large" color={colors.primary} />
        <PosText tone="muted">Caricamento…</PosText>
      </Screen>
    );
  }

  const runChecks = () => {
    log.info('sessione: prove del database locale richieste');
    setChecks(runDeviceChecks());
  };
  const mother = state.offer.tills.find(({ id }) => id === state.motherId);
  const corner = canSwitchDeviceMode(state.offer.canTakePayments) && (
    <DeviceModeSwitch
      handheld={view.handheld}
      motherName={mother?.name ?? null}
      onSwitch={(mode) => setDeviceMode(chooser, mode)}
    />
  );
  return (
    <Page shown={whatStands(state, view)} corner={corner} onLogout={onLogout}>
      <View>
        <PosPressable accessible={false} pressedVeil={false} onHiddenLongPress={runChecks}>
          <PosText accessibilityRole="header" weight="bold" style={styles.title}>
            {titleOf(view)}
          </PosText>
        </PosPressable>
        {view.resumes && (
          <PosText tone="muted">Questo dispositivo era {view.handheld ? 'il palmare' : 'la cassa'} qui sotto.</PosText>
        )}
        {state.message && (
          <PosText variant="caption" tone="muted">
            {state.message}
          </PosText>
        )}
      </View>
      {view.resumes ? (
        <ResumeCard {...{ chooser, state, view, offersWork }} />
      ) : (
        <ChoicePanel {...{ chooser, state, view }} onDiagnostics={CardScreen && (() => setDiagnosing(true))} />
      )}
      <TerminalInUseDialog
        prompt={state.question?.prompt ?? null}
        busy={state.busy}
        error={state.takeOverError}
        onChoose={(choice) => void answerInUse(chooser, choice)}
      />
      <LocalChecksDialog checks={checks} onClose={() => setChecks(null)} />
    </Page>
  );
}

function titleOf({ resumes, noTillAt }: ChoiceView): string {
  if (resumes) return 'Riprendi da dove eri';
  return noTillAt ? 'Scegli la sede' : 'Scegli la cassa';
}

/** The answers of the cloud bring other buttons under a finger that meant those before. */
const whatStands = ({ locations, offer }: ChooserState, { resumes, noTillAt }: ChoiceView): string =>
  JSON.stringify([
    resumes,
    noTillAt !== null,
    ...[locations, offer.tills, offer.menus].map((list) => list.map(({ id }) => id)),
  ]);

interface PageProps {
  shown: string;
  corner: ReactNode;
  onLogout: () => void;
  children: ReactNode;
}

function Page({ shown, corner, onLogout, children }: PageProps) {
  const shield = useDoubleTapShield(shown, null);
  const isWide = useIsWide();
  const showsBrand = !useIsLow() && !isWide;
  const [headline] = useState(greeting);
  return (
    <Screen style={styles.page}>
      {isWide && (
        <AuthBrandPanel
          headline={headline}
          text={authClient.currentEmail() ?? ''}
          footer={<PosButton label="Esci" variant="onDark" onPress={onLogout} />}
        />
      )}
      <CuedScroll contentContainerStyle={styles.side}>
        <View style={[styles.column, shield]}>
          <View style={[styles.head, !showsBrand && styles.besideTitle]}>
            {showsBrand && <BrandRow onLight />}
            {corner}
          </View>
          {children}
          {!isWide && <PosButton label="Esci" variant="outlined" color="neutral" onPress={onLogout} />}
        </View>
      </CuedScroll>
    </Screen>
  );
}

function greeting(): string {
  const hour = houseWall(houseNow()).getUTCHours();
  if (hour < 13) return 'Buongiorno';
  return hour < 18 ? 'Buon pomeriggio' : 'Buonasera';
}

const styles = StyleSheet.create({
  loading: { alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  page: { flexDirection: 'row' },
  side: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  column: { width: '100%', maxWidth: AUTH_CARD_WIDTH_DP, gap: spacing.lg },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  besideTitle: { position: 'absolute', top: 0, right: 0, zIndex: 1 },
  title: { fontSize: fontSize.heading, lineHeight: line(fontSize.heading) },
});
