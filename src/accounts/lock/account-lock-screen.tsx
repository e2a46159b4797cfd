import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets, type EdgeInsets } from 'react-native-safe-area-context';
import { KeyboardRoom, KeyboardScroll } from '../../platform/keyboard';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { useIsLow, useIsWide } from '../../ui/kit/screen-class';
import { AUTH_BRAND_MARK_DP, LOCK_PANEL_DP, MENU_MARK_DP } from '../../ui/kit/sizes';
import { BrandMark } from '../../ui/kit/surfaces/brand-mark';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, overlineTracking, spacing } from '../../ui/kit/theme';
import { lockOffersExit } from '../exit/exit-rules';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { setActiveAccount, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { AccountEntry } from './account-entry';
import { AccountChips, AccountRows } from './account-list';
import { selectedAccount, wayIn, type HasAccess } from './lock-rules';

interface LockPageProps {
  /** A locked till, or the active user handing it over of their own accord. */
  mode: 'lock' | 'switch';
  /** Where this is: the till and its location. */
  context: string;
  onDismiss: () => void;
  /** Whether an account may work at the session's location. */
  hasAccess: HasAccess;
  onExitAll: () => void;
  /** Whether the device works as a till now. */
  hasTill: boolean;
}

export interface AccountLockScreenProps extends LockPageProps {
  visible: boolean;
  /** The exit dialog, which lies over this page. */
  exitConfirm?: ReactNode;
}

export function AccountLockScreen({ visible, exitConfirm, ...page }: AccountLockScreenProps) {
  // Opened anew each time: it lies over whatever window was open, and nothing typed before is left in it.
  if (!visible) return null;
  return (
    <PosModal
      visible
      accessibilityLabel="Chi sei?"
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={page.mode === 'switch' ? page.onDismiss : undefined}
    >
      <LockPage {...page} />
      {exitConfirm}
    </PosModal>
  );
}

function LockPage({ mode, context, onDismiss, hasAccess, onExitAll, hasTill }: LockPageProps) {
  const { accounts, active } = useTillAccounts();
  const [choice, setChoice] = useState<{ userId: string | null; turn: number }>({ userId: null, turn: 0 });
  const selected = selectedAccount(accounts, choice.userId, active?.userId ?? null, hasAccess);

  const choose = (account: TillAccount) => {
    setChoice(({ turn }) => ({ userId: account.userId, turn: turn + 1 }));
    if (wayIn(account).by !== 'tap') return;
    setActiveAccount(account.userId);
    onDismiss();
  };

  const isLow = useIsLow();
  const isWide = useIsWide();
  const place: ListPlace = isLow ? 'lowPanel' : isWide ? 'panel' : 'band';
  const insets = useSafeAreaInsets();
  const List = place === 'band' ? AccountChips : AccountRows;
  return (
    <View style={[styles.page, place !== 'band' && styles.widePage]}>
      <View style={[styles[place], insetsOn(place, insets)]}>
        <Heading {...{ mode, context, onDismiss, hasTill, place }} />
        {place === 'panel' && (
          <PosText tone="inkMuted" weight="medium" style={styles.overline}>
            CHI SEI?
          </PosText>
        )}
        <List {...{ accounts, selected, hasAccess }} onChoose={choose} />
      </View>
      <KeyboardRoom clearance={0}>
        <KeyboardScroll
          follow
          clearance={spacing.lg}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[
            styles.way,
            isLow && styles.lowWay,
            { paddingBottom: insets.bottom + (isLow ? spacing.sm : spacing.lg) },
          ]}
        >
          {selected ? (
            <AccountEntry key={`${selected.userId} ${choice.turn}`} account={selected} onEntered={onDismiss} />
          ) : (
            <PosText tone="muted">Scegli un account.</PosText>
          )}
          {mode === 'lock' && lockOffersExit(accounts, hasAccess) && (
            <PosButton label="Esci da tutti" variant="outlined" color="neutral" onPress={onExitAll} />
          )}
        </KeyboardScroll>
      </KeyboardRoom>
    </View>
  );
}

/** Where the people stand: beside the way in, beside it on a phone on its side, or above it. */
type ListPlace = 'panel' | 'lowPanel' | 'band';

interface HeadingProps extends Pick<LockPageProps, 'mode' | 'context' | 'onDismiss' | 'hasTill'> {
  place: ListPlace;
}

function Heading({ mode, context, onDismiss, hasTill, place }: HeadingProps) {
  return (
    <View style={[styles.heading, place === 'band' && styles.bandHeading]}>
      <BrandMark size={place === 'panel' ? AUTH_BRAND_MARK_DP : MENU_MARK_DP} />
      <View style={styles.titles}>
        <PosText accessibilityRole="header" tone="onAccent" weight="medium" numberOfLines={1} style={styles.title}>
          {mode === 'switch' ? 'Cambia account' : hasTill ? 'Cassa bloccata' : 'Bloccato'}
        </PosText>
        <PosText variant="caption" tone="onInkMuted" numberOfLines={1}>
          {context}
        </PosText>
      </View>
      {mode === 'switch' && <PosIconButton icon="x" label="Chiudi" tone="inkMuted" onPress={onDismiss} />}
    </View>
  );
}

/** The ink reaches the edges of the window; what stands on it doesn't. */
function insetsOn(place: ListPlace, { top, bottom, left }: EdgeInsets) {
  if (place === 'band') return { paddingTop: top + spacing.md };
  const padding = place === 'panel' ? PANEL_PADDING_DP : spacing.md;
  return { paddingTop: top + padding, paddingBottom: bottom + spacing.md, paddingLeft: left + padding };
}

const PANEL_PADDING_DP = 40;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.background },
  widePage: { flexDirection: 'row' },
  panel: { width: LOCK_PANEL_DP, flexShrink: 0, paddingRight: PANEL_PADDING_DP, backgroundColor: colors.ink },
  lowPanel: { width: '40%', gap: spacing.md, paddingRight: spacing.md, backgroundColor: colors.ink },
  band: { paddingBottom: spacing.md, gap: spacing.md, backgroundColor: colors.ink },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  bandHeading: { paddingHorizontal: spacing.md },
  titles: { flex: 1 },
  title: { fontSize: fontSize.title, lineHeight: line(fontSize.title) },
  overline: {
    marginTop: spacing.lg + spacing.sm,
    marginBottom: spacing.sm,
    fontSize: fontSize.overline,
    lineHeight: line(fontSize.overline),
    letterSpacing: overlineTracking,
  },
  way: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, padding: spacing.lg },
  lowWay: { gap: spacing.sm, padding: spacing.sm },
});
