import { useCallback, useState, type ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { EXIT_SESSION, MENU_VOICES, type MenuVoice, type VisibleSection } from '../../accounts/access/side-menu-voices';
import type { WorkMenu } from '../../accounts/access/work-menu';
import { handheldLabel } from '../../accounts/bar/device-mode';
import { joined } from '../../domain/joined';
import { readMenuInForce } from '../../store/session/menu-in-force';
import { channelBlockedReason } from '../../store/session/session-menus';
import { readTillIdentity } from '../../store/session/till-identity';
import { useIsLow } from '../../ui/kit/screen-class';
import { MENU_MARGIN_DP } from '../../ui/kit/sizes';
import { CuedScroll } from '../../ui/kit/surfaces/cued-scroll';
import { PosText } from '../../ui/kit/text/pos-text';
import {
  colors,
  floatRadius,
  floatShadow,
  fontSize,
  line,
  overlineTracking,
  spacing,
  stroke,
} from '../../ui/kit/theme';
import { posNavigationRef } from '../../ui/navigation/pos-navigation-ref';
import { closeMenu, isMenuOpen } from '../../ui/navigation/side-drawer';
import { useTill } from '../../ui/navigation/till';
import { menuVoiceOf } from '../../ui/routes/nav-state';
import { MenuHeader } from './menu-header';
import { MenuRow } from './menu-row';
import { menuSections } from './menu-sections';
import { MenuUserCard } from './menu-user-card';
import { useVoiceActions } from './use-voice-actions';

interface PosMenuProps {
  work: WorkMenu;
  /** Where somebody works without a till; absent in a till session. */
  employee?: { locationId: string; locationName: string };
  /** Whether the device hears the phone ring. */
  callerId?: boolean;
  SellGiftCardDialog?: ComponentType<SellGiftCardDialogProps>;
}

interface SellGiftCardDialogProps {
  locationName: string;
  online: boolean;
  visible: boolean;
  onDismiss: () => void;
}

/** From here the operator moves between the places of the till, and leaves it. */
export function PosMenu({ work, employee, callerId = false, SellGiftCardDialog }: PosMenuProps) {
  const { db, engine } = useTill();
  const isLow = useIsLow();
  const [sellsGiftCard, setSellsGiftCard] = useState(false);
  const here = posNavigationRef.isReady() ? menuVoiceOf(posNavigationRef.getRootState()) : null;
  const till = readTillIdentity(db);
  const menu = readMenuInForce(db);
  const { locationId, locationName } = employee ?? till;
  const actionOf = useVoiceActions({
    locationId,
    tillSession: !employee,
    sellGiftCard: SellGiftCardDialog && setSellsGiftCard,
  });
  const press = useCallback(
    (voice: MenuVoice) => {
      // A second tap falls on a menu that is on its way out.
      if (!isMenuOpen()) return;
      closeMenu();
      actionOf(voice)?.();
    },
    [actionOf],
  );

  function labelOf({ label, target, action }: MenuVoice): string {
    if (target === 'Work') return work.label;
    return action === EXIT_SESSION && employee ? 'Cambia sede' : label;
  }

  const rowOf = (voice: MenuVoice) => (
    <MenuRow
      key={voice.label}
      voice={voice}
      label={labelOf(voice)}
      active={voice.target === here}
      reason={voice.channel ? channelBlockedReason(menu, voice.channel) : null}
      onPress={press}
    />
  );

  const sections = menuSections(MENU_VOICES.filter(actionOf), {
    db,
    locationId,
    work,
    handheld: till.handheld,
    callerId,
    tillSession: !employee,
  });
  const rowsOf = ({ id, title, voices }: VisibleSection) => (
    <View key={id}>
      {title && (
        <PosText variant="caption" tone="muted" weight="medium" style={styles.sectionTitle}>
          {title.toUpperCase()}
        </PosText>
      )}
      {voices.map(rowOf)}
    </View>
  );
  const isFooter = ({ id }: VisibleSection) => id === 'footer';
  const footer = (
    <View style={styles.footer}>
      {sections.filter(isFooter).map(rowsOf)}
      <MenuUserCard />
    </View>
  );

  return (
    <SafeAreaView edges={['top', 'bottom', 'left']} style={styles.drawer}>
      <View style={styles.panel}>
        {employee ? (
          <MenuHeader title={locationName} />
        ) : (
          <MenuHeader
            title={till.handheld ? handheldLabel(till.terminalName) : till.terminalName}
            caption={joined(' · ', locationName, till.businessName)}
          />
        )}
        <CuedScroll contentContainerStyle={styles.body}>
          {sections.filter((section) => !isFooter(section)).map(rowsOf)}
          {isLow && footer}
        </CuedScroll>
        {/* Leaving is always in view, however long the menu; a phone on its side would show little else. */}
        {!isLow && footer}
      </View>
      {SellGiftCardDialog && locationId ? (
        <SellGiftCardDialog
          locationName={locationName}
          online={engine.status().online}
          visible={sellsGiftCard}
          onDismiss={() => setSellsGiftCard(false)}
        />
      ) : null}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  drawer: { flex: 1, padding: MENU_MARGIN_DP },
  panel: {
    flex: 1,
    backgroundColor: colors.surface,
    borderRadius: floatRadius.panel,
    ...floatShadow.panel,
  },
  body: { padding: spacing.sm, paddingTop: 0 },
  sectionTitle: {
    fontSize: fontSize.overline,
    lineHeight: line(fontSize.overline),
    letterSpacing: overlineTracking,
    paddingHorizontal: spacing.md,
    paddingTop: spacing.md,
    paddingBottom: spacing.xs,
  },
  footer: { padding: spacing.sm, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
});
