import { ScrollView, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { counted } from '../../domain/counted';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import {
  ACCOUNT_MENU_AVATAR_DP,
  ACCOUNT_MENU_ROW_DP,
  ACCOUNT_MENU_ROW_PHONE_DP,
  ACCOUNT_MENU_WIDTH_DP,
  APP_BAR_PHONE_SLOT_DP,
  APP_BAR_SLOT_DP,
} from '../../ui/kit/sizes';
import { Popover } from '../../ui/kit/surfaces/popover';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, shape, spacing, stroke } from '../../ui/kit/theme';
import { leaveAll } from '../../ui/navigation/leave-guard';
import { useAfterHidden } from '../../ui/pages/after-hidden';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { lockTill, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { accountMeta, protectionLong } from './account-labels';
import { openAccountUi } from './account-ui';
import { Person } from './person';

export interface AccountMenuProps {
  visible: boolean;
  onDismiss: () => void;
  /** Whether whoever is at work may sign everybody out. */
  canRemoveAll: boolean;
  /** Whether the device works as a till now, so that locking is locking the till. */
  hasTill: boolean;
  onSignOutActive: () => void;
  onSignOutAll: () => void;
}

export function AccountMenu({ visible, onDismiss, ...choices }: AccountMenuProps) {
  const { active, accounts, locked } = useTillAccounts();
  const afterHidden = useAfterHidden();
  const place = usePlaceUnderBar();
  if (!active) return null;
  return (
    <Popover
      // A till that locks itself while the menu is open keeps it from whoever comes next.
      visible={visible && !locked}
      label="Account"
      closeLabel="Chiudi il menu dell'account"
      onClose={onDismiss}
      onHidden={afterHidden.onHidden}
      dimmed
      style={[styles.panel, place]}
    >
      <Choices
        account={active}
        linked={accounts.length}
        choose={(action) => {
          onDismiss();
          afterHidden.run(action);
        }}
        {...choices}
      />
    </Popover>
  );
}

function usePlaceUnderBar(): ViewStyle {
  const isPhone = useIsPhone();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const top = insets.top + (isPhone ? APP_BAR_PHONE_SLOT_DP : APP_BAR_SLOT_DP) + spacing.xs;
  const maxHeight = window.height - top - insets.bottom - spacing.sm;
  return { top, maxHeight, ...(isPhone ? { left: 12 } : { width: ACCOUNT_MENU_WIDTH_DP }) };
}

type ChoicesProps = Omit<AccountMenuProps, 'visible' | 'onDismiss'> & {
  account: TillAccount;
  linked: number;
  choose: (action: () => void) => void;
};

function Choices({ account, linked, choose, ...menu }: ChoicesProps) {
  const isPhone = useIsPhone();
  const { displayName, roleName, protection } = account;
  return (
    <ScrollView role="menu">
      <View style={styles.head}>
        <Person
          name={displayName}
          meta={accountMeta(roleName, protectionLong(protection))}
          avatarSize={ACCOUNT_MENU_AVATAR_DP}
          nameSize={fontSize.accountName}
        />
      </View>
      <MenuItem
        label="Cambia account"
        icon="arrow-left-right"
        hint={counted(linked, 'collegato', 'collegati')}
        onPress={() => choose(() => leaveAll(() => openAccountUi({ kind: 'switch' })))}
      />
      <MenuItem label={menu.hasTill ? 'Blocca cassa' : 'Blocca'} icon="lock" onPress={() => choose(lockTill)} />
      <MenuItem
        label="Aggiungi account"
        icon="user-plus"
        onPress={() => choose(() => leaveAll(() => openAccountUi({ kind: 'login' })))}
      />
      <MenuItem
        label="Gestisci account"
        icon="settings"
        onPress={() => choose(() => openAccountUi({ kind: 'manage' }))}
      />
      <View style={styles.footer}>
        <MenuItem
          label="Esci dal mio account"
          icon="log-out"
          hint={isPhone ? undefined : 'gli altri restano'}
          onPress={() => choose(() => leaveAll(menu.onSignOutActive))}
        />
        {menu.canRemoveAll && (
          <MenuItem
            label="Esci da tutti gli account"
            icon="power"
            hint={isPhone ? 'admin' : 'solo admin'}
            danger
            onPress={() => choose(() => leaveAll(menu.onSignOutAll))}
          />
        )}
      </View>
    </ScrollView>
  );
}

interface MenuItemProps {
  label: string;
  icon: IconName;
  hint?: string;
  danger?: boolean;
  onPress: () => void;
}

function MenuItem({ label, icon, hint, danger = false, onPress }: MenuItemProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const tone = danger ? 'danger' : 'default';
  return (
    <PosPressable
      accessibilityRole="menuitem"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.item, (isPhone || isLow) && styles.phoneItem]}
    >
      <PosIcon name={icon} size="title" tone={danger ? 'danger' : 'muted'} />
      <PosText tone={tone} numberOfLines={1} style={styles.label}>
        {label}
      </PosText>
      {hint !== undefined && (
        <PosText variant="caption" tone="muted" numberOfLines={1}>
          {hint}
        </PosText>
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  panel: { right: spacing.sm, overflow: 'hidden', borderWidth: 0, borderRadius: shape.card },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: spacing.md },
  item: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: ACCOUNT_MENU_ROW_DP,
    paddingHorizontal: spacing.md,
  },
  phoneItem: { minHeight: ACCOUNT_MENU_ROW_PHONE_DP },
  label: { flex: 1 },
  footer: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
});
