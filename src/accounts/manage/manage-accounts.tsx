import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { useIsPhone } from '../../ui/kit/screen-class';
import { APP_BAR_HEIGHT_DP, MANAGE_DIALOG_HEIGHT_DP, MANAGE_DIALOG_WIDTH_DP, MANAGE_LIST_DP } from '../../ui/kit/sizes';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, spacing, stroke } from '../../ui/kit/theme';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { AccountColumn } from './account-column';
import { AccountDetail } from './account-detail';
import type { AccountDetailProps } from './account-detail';

export interface ManageAccountsProps extends Pick<AccountDetailProps, 'can' | 'onLastRemoveAsked'> {
  visible: boolean;
  onDismiss: () => void;
  /** Whoever was at work has left this till, or has lost their PIN. */
  onActiveRemoved: () => void;
}

const TITLE = 'Account su questa cassa';

/** Everybody who is linked to this till: how each is protected, who leaves, who comes. */
export function ManageAccounts({ visible, ...manage }: ManageAccountsProps) {
  const isPhone = useIsPhone();
  const { active } = useTillAccounts();
  const Page = isPhone ? PhonePage : WideDialog;
  // Opened anew for whoever takes over: the account that was open was the choice of the one before.
  return visible && <Page key={active?.userId} {...manage} />;
}

type PageProps = Omit<ManageAccountsProps, 'visible'>;

/** The account that is open, and what its pane reports to. */
function useOpenAccount(firstId: string | null, { can, onActiveRemoved, onLastRemoveAsked }: PageProps) {
  const { accounts, active } = useTillAccounts();
  const [openId, setOpenId] = useState(firstId);
  const detailOf = (account: TillAccount) => (
    <AccountDetail
      key={account.userId}
      account={account}
      can={can}
      onGone={() => {
        setOpenId(null);
        if (account.userId === active?.userId) onActiveRemoved();
      }}
      onLastRemoveAsked={onLastRemoveAsked}
    />
  );
  return { accounts, open: accounts.find(({ userId }) => userId === openId) ?? null, setOpenId, detailOf };
}

function PhonePage(page: PageProps) {
  const insets = useSafeAreaInsets();
  const { open, setOpenId, detailOf } = useOpenAccount(null, page);
  const back = open ? () => setOpenId(null) : page.onDismiss;
  return (
    <PosModal visible animationType="none" statusBarTranslucent navigationBarTranslucent onRequestClose={back}>
      <View style={[styles.page, { paddingBottom: insets.bottom }]}>
        <View style={[styles.bar, { paddingTop: insets.top }]}>
          <PosIconButton
            icon={open ? 'chevron-left' : 'x'}
            label={open ? 'Torna agli account' : 'Chiudi'}
            tone="onAccent"
            onPress={back}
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
        {open ? (
          detailOf(open)
        ) : (
          <AccountColumn selected={null} onSelect={setOpenId} canSetAutoLock={page.can('tillAccount.write')} />
        )}
      </View>
    </PosModal>
  );
}

function WideDialog(page: PageProps) {
  const { active } = useTillAccounts();
  const { accounts, open, setOpenId, detailOf } = useOpenAccount(active?.userId ?? null, page);
  const shown = open ?? accounts[0] ?? null;
  return (
    <PosModal
      visible
      animationType="fade"
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={page.onDismiss}
    >
      <View style={styles.scrim}>
        <Panel padded={false} style={styles.dialog}>
          <View style={styles.header}>
            <PosText accessibilityRole="header" weight="medium" numberOfLines={1} style={styles.title}>
              {TITLE}
            </PosText>
            <PosIconButton icon="x" label="Chiudi" onPress={page.onDismiss} />
          </View>
          <View style={styles.columns}>
            <View style={styles.list}>
              <AccountColumn selected={shown} onSelect={setOpenId} canSetAutoLock={page.can('tillAccount.write')} />
            </View>
            {shown && detailOf(shown)}
          </View>
        </Panel>
      </View>
    </PosModal>
  );
}

const styles = StyleSheet.create({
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
  dialog: {
    flexShrink: 1,
    width: '100%',
    maxWidth: MANAGE_DIALOG_WIDTH_DP,
    height: MANAGE_DIALOG_HEIGHT_DP,
    borderWidth: 0,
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
