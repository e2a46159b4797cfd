import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import { APP_BAR_HEIGHT_DP, MANAGE_DIALOG_HEIGHT_DP, MANAGE_DIALOG_WIDTH_DP, MANAGE_LIST_DP } from '../../ui/kit/sizes';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, spacing, stroke } from '../../ui/kit/theme';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { AccountColumn } from './account-column';
import { AccountDetail, type AccountDetailProps } from './account-detail';

export interface ManageAccountsProps extends Pick<AccountDetailProps, 'can' | 'onLastRemoveAsked'> {
  visible: boolean;
  onDismiss: () => void;
  /** Whoever was at work has left this till, or has lost their PIN. */
  onActiveRemoved: () => void;
}

const TITLE = 'Account su questa cassa';

/** Everybody who is linked to this till: how each is protected, who leaves, who comes. */
export function ManageAccounts({ visible, ...manage }: ManageAccountsProps) {
  const { active } = useTillAccounts();
  // Opened anew for whoever takes over: the account that was open was the choice of the one before.
  return visible && <AccountsWindow key={active?.userId} {...manage} />;
}

/** A page on a phone and a dialog elsewhere, in one tree: a phone that is turned keeps the PIN that is being typed. */
function AccountsWindow({ can, onDismiss, onActiveRemoved, onLastRemoveAsked }: Omit<ManageAccountsProps, 'visible'>) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const { bottom: paddingBottom } = useSafeAreaInsets();
  const { accounts, active } = useTillAccounts();
  const [openId, setOpenId] = useState<string | null>(isPhone ? null : (active?.userId ?? null));
  const open = accounts.find(({ userId }) => userId === openId) ?? null;
  // Beside the list there is always somebody.
  if (!isPhone && !open && accounts[0]) setOpenId(accounts[0].userId);

  const backToList = isPhone && open ? () => setOpenId(null) : null;
  // On a phone one page takes the other's place, and "Chiudi" that of the way back.
  const shield = useDoubleTapShield(isPhone ? (open?.userId ?? 'list') : null);
  return (
    <PosModal
      visible
      animationType="fade"
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={backToList ?? onDismiss}
    >
      <View style={isPhone ? styles.fill : [styles.scrim, isLow && styles.lowScrim]}>
        <View style={isPhone ? [styles.page, { paddingBottom }, shield] : styles.dialog}>
          {isPhone ? <PhoneBar {...{ open, backToList, onDismiss }} /> : <DialogHeader onDismiss={onDismiss} />}
          <View style={styles.columns}>
            {!backToList && (
              <View style={isPhone ? styles.fill : styles.list}>
                <AccountColumn
                  selected={isPhone ? null : open}
                  onSelect={setOpenId}
                  canSetAutoLock={can('tillAccount.write')}
                />
              </View>
            )}
            {open && (
              <AccountDetail
                key={open.userId}
                account={open}
                can={can}
                onGone={() => {
                  setOpenId(null);
                  if (open.userId === active?.userId) onActiveRemoved();
                }}
                onLockedOut={onActiveRemoved}
                onLastRemoveAsked={onLastRemoveAsked}
              />
            )}
          </View>
        </View>
      </View>
    </PosModal>
  );
}

interface PhoneBarProps {
  open: TillAccount | null;
  backToList: (() => void) | null;
  onDismiss: () => void;
}

function PhoneBar({ open, backToList, onDismiss }: PhoneBarProps) {
  return (
    <View style={[styles.bar, { paddingTop: useSafeAreaInsets().top }]}>
      <PosIconButton
        icon={backToList ? 'chevron-left' : 'x'}
        label={backToList ? 'Torna agli account' : 'Chiudi'}
        tone="onAccent"
        onPress={backToList ?? onDismiss}
      />
      <View style={styles.titles}>
        <PosText accessibilityRole="header" tone="onAccent" weight="medium" numberOfLines={1}>
          {open?.displayName ?? TITLE}
        </PosText>
        {open && (
          <PosText variant="caption" tone="onInkMuted" numberOfLines={1}>
            {TITLE}
          </PosText>
        )}
      </View>
    </View>
  );
}

const DialogHeader = ({ onDismiss }: { onDismiss: () => void }) => (
  <View style={styles.header}>
    <PosText accessibilityRole="header" weight="medium" numberOfLines={1} style={styles.title}>
      {TITLE}
    </PosText>
    <PosIconButton icon="x" label="Chiudi" onPress={onDismiss} />
  </View>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: { flex: 1, backgroundColor: colors.background },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.xs,
    backgroundColor: colors.ink,
  },
  titles: { flex: 1, height: APP_BAR_HEIGHT_DP, justifyContent: 'center' },
  scrim: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: spacing.lg,
    backgroundColor: colors.scrim,
  },
  lowScrim: { padding: spacing.sm },
  dialog: {
    flexShrink: 1,
    width: '100%',
    maxWidth: MANAGE_DIALOG_WIDTH_DP,
    height: MANAGE_DIALOG_HEIGHT_DP,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    overflow: 'hidden',
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingVertical: spacing.sm,
    paddingLeft: spacing.lg,
    paddingRight: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
  title: { flex: 1, fontSize: fontSize.dialogTitle, lineHeight: line(fontSize.dialogTitle) },
  columns: { flex: 1, flexDirection: 'row' },
  list: { width: MANAGE_LIST_DP, borderRightWidth: stroke.thin, borderRightColor: colors.hairline },
});
