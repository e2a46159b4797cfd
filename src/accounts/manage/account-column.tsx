import { ScrollView, StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useIsPhone } from '../../ui/kit/screen-class';
import { LIST_LEAD_DP, LIST_ROW_PHONE_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { colors, shape, spacing } from '../../ui/kit/theme';
import { accountMeta, protectionShort } from '../menu/account-labels';
import { openAccountUi } from '../menu/account-ui';
import { Person } from '../menu/person';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { AutoLockRow } from './auto-lock-row';

interface AccountColumnProps {
  selected: TillAccount | null;
  onSelect: (userId: string) => void;
  canSetAutoLock: boolean;
}

/** Everybody on this till, and what holds for all of them. */
export function AccountColumn({ selected, onSelect, canSetAutoLock }: AccountColumnProps) {
  const isPhone = useIsPhone();
  const { accounts, active } = useTillAccounts();
  return (
    <ScrollView contentContainerStyle={styles.column}>
      {accounts.map((account) => {
        const { userId, displayName, roleName, protection } = account;
        const meta = accountMeta(roleName, protectionShort(protection));
        return (
          <PosPressable
            key={userId}
            accessibilityRole="button"
            accessibilityLabel={displayName}
            accessibilityState={{ selected: account === selected }}
            onPress={() => onSelect(userId)}
            style={[styles.row, account === selected && styles.selected]}
          >
            <Person
              name={displayName}
              meta={userId === active?.userId ? `${meta} · in uso` : meta}
              avatarSize={LIST_LEAD_DP}
            />
            {isPhone && <PosIcon name="chevron-right" tone="muted" size="title" />}
          </PosPressable>
        );
      })}
      {canSetAutoLock && <AutoLockRow />}
      <PosButton
        label="Aggiungi account"
        leadingIcon="plus"
        variant="outlined"
        color="neutral"
        onPress={() => openAccountUi({ kind: 'login' })}
        style={styles.add}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: { gap: spacing.xs, padding: spacing.md },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: LIST_ROW_PHONE_DP,
    paddingHorizontal: 12,
    borderRadius: shape.tile,
  },
  selected: { backgroundColor: colors.primaryWash },
  add: { marginTop: spacing.sm },
});
