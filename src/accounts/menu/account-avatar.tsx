import { StyleSheet } from 'react-native';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { AVATAR_DP, MIN_TARGET_DP } from '../../ui/kit/sizes';
import { radius } from '../../ui/kit/theme';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { openAccountUi } from './account-ui';
import { InitialsAvatar } from './initials-avatar';

/** Whoever is at work, in the app bar: it opens the account menu. */
export function AccountAvatar() {
  const { active } = useTillAccounts();
  if (!active) return null;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`Account: ${active.displayName}`}
      onPress={() => openAccountUi({ kind: 'menu' })}
      style={styles.target}
    >
      <InitialsAvatar name={active.displayName} size={AVATAR_DP} />
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  target: {
    width: MIN_TARGET_DP,
    height: MIN_TARGET_DP,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
