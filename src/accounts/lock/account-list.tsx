import { ScrollView, StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { AVATAR_DP, LOCK_PHONE_ACCOUNT_DP, MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatRadius, fontSize, opacity, radius, spacing, stroke } from '../../ui/kit/theme';
import { openAccountUi } from '../menu/account-ui';
import { InitialsAvatar } from '../menu/initials-avatar';
import { Person } from '../menu/person';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { accountLine, NO_ACCESS, type HasAccess } from './lock-rules';

export interface AccountListProps {
  accounts: readonly TillAccount[];
  selected: TillAccount | null;
  hasAccess: HasAccess;
  onChoose: (account: TillAccount) => void;
}

const addAccount = () => openAccountUi({ kind: 'login' });

/** The people of the till one below the other, on ink. */
export function AccountRows({ accounts, selected, hasAccess, onChoose }: AccountListProps) {
  return (
    <ScrollView style={styles.list} contentContainerStyle={styles.rows}>
      {accounts.map((account) => (
        <PosPressable
          key={account.userId}
          accessibilityRole="button"
          accessibilityState={{ selected: account === selected }}
          disabled={!hasAccess(account.userId)}
          onPress={() => onChoose(account)}
          style={[styles.row, lookOf(account, selected, hasAccess)]}
        >
          <Person
            onInk
            name={account.displayName}
            meta={accountLine(account, hasAccess)}
            avatarSize={MIN_TARGET_DP}
            nameSize={fontSize.accountName}
          />
        </PosPressable>
      ))}
      <PosButton label="Aggiungi account" leadingIcon="plus" variant="onDark" onPress={addAccount} style={styles.add} />
    </ScrollView>
  );
}

/** The same people side by side, where there is no room for a column. */
export function AccountChips({ accounts, selected, hasAccess, onChoose }: AccountListProps) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.list}
      contentContainerStyle={styles.chips}
    >
      {accounts.map((account) => (
        <PosPressable
          key={account.userId}
          accessibilityRole="button"
          accessibilityLabel={account.displayName}
          accessibilityHint={hasAccess(account.userId) ? undefined : NO_ACCESS}
          accessibilityState={{ selected: account === selected }}
          disabled={!hasAccess(account.userId)}
          onPress={() => onChoose(account)}
          style={[styles.chip, lookOf(account, selected, hasAccess)]}
        >
          <InitialsAvatar onInk name={account.displayName} size={AVATAR_DP} />
          <ChipLabel>{account.displayName.split(/\s/, 1)[0]}</ChipLabel>
        </PosPressable>
      ))}
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel="Aggiungi account"
        onPress={addAccount}
        style={styles.chip}
      >
        <View style={styles.plus}>
          <PosIcon name="plus" tone="onAccent" size="title" />
        </View>
        <ChipLabel>Aggiungi</ChipLabel>
      </PosPressable>
    </ScrollView>
  );
}

const ChipLabel = ({ children }: { children?: string }) => (
  <PosText variant="caption" tone="onAccent" numberOfLines={1}>
    {children}
  </PosText>
);

const lookOf = (account: TillAccount, selected: TillAccount | null, hasAccess: HasAccess) =>
  account === selected ? styles.selected : !hasAccess(account.userId) && styles.withoutAccess;

const styles = StyleSheet.create({
  // A keyboard's focus is drawn around what has it, where a list would cut it off.
  list: { margin: -spacing.xs },
  rows: { gap: spacing.sm, padding: spacing.xs },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: 12,
    borderWidth: stroke.thick,
    borderColor: 'transparent',
    borderRadius: floatRadius.row,
  },
  selected: { borderColor: colors.selectedOnInk, backgroundColor: colors.inkSoft },
  withoutAccess: { opacity: opacity.dimmed },
  add: { marginTop: spacing.sm },
  chips: { gap: spacing.sm, paddingVertical: spacing.xs, paddingHorizontal: spacing.md + spacing.xs },
  chip: {
    width: LOCK_PHONE_ACCOUNT_DP,
    height: LOCK_PHONE_ACCOUNT_DP,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.xs,
    borderWidth: stroke.thick,
    borderColor: 'transparent',
    borderRadius: floatRadius.row,
  },
  plus: {
    width: AVATAR_DP,
    height: AVATAR_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: stroke.thin,
    borderColor: colors.inkLine,
    borderRadius: radius.full,
  },
});
