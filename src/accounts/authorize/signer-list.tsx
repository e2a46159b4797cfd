import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { useIsPhone } from '../../ui/kit/screen-class';
import { LIST_LEAD_DP, LIST_ROW_PHONE_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, overlineTracking, radius, shape, spacing, stroke } from '../../ui/kit/theme';
import { Pill } from '../../ui/pages/pill';
import { roleLabel } from '../menu/account-labels';
import { Person } from '../menu/person';
import type { Protection } from '../session/linked-accounts/account-record';
import type { TillAccount } from '../session/linked-accounts/account-store';

const PROTECTIONS: Record<Protection, { label: string; short: string; tone: 'neutral' | 'warning' }> = {
  pin: { label: 'PIN', short: 'PIN', tone: 'neutral' },
  password: { label: 'Password', short: 'Password', tone: 'neutral' },
  none: { label: 'Nessuna protezione', short: 'Nessuna', tone: 'warning' },
};

interface SignerListProps {
  signers: readonly TillAccount[];
  onChoose: (signer: TillAccount) => void;
  onAdd: () => void;
}

/** Who of the people linked to the till may sign, and the way to link somebody else. */
export function SignerList({ signers, onChoose, onAdd }: SignerListProps) {
  const isPhone = useIsPhone();
  // Without a protection one tap signs, and rights read again may bring somebody else under the finger.
  const shieldOf = useMovedRowsShield(signers.map(({ userId }) => userId));
  return (
    <View style={styles.list}>
      <PosText tone="muted" weight="medium" style={styles.overline}>
        {isPhone ? 'CHI PUÒ FARLO' : 'ACCOUNT SU QUESTA CASSA CHE POSSONO FARLO'}
      </PosText>
      {signers.length === 0 && <PosText tone="muted">Nessun account su questa cassa ha questo permesso.</PosText>}
      {signers.map((signer) => {
        const { label, short, tone } = PROTECTIONS[signer.protection];
        return (
          <PosPressable
            key={signer.userId}
            accessibilityRole="button"
            accessibilityLabel={signer.displayName}
            onPress={() => onChoose(signer)}
            style={[styles.row, shieldOf(signer.userId)]}
          >
            <Person
              name={signer.displayName}
              meta={signer.roleName && roleLabel(signer.roleName)}
              avatarSize={LIST_LEAD_DP}
            />
            <Pill label={isPhone ? short : label} tone={tone} />
            {!isPhone && <PosIcon name="chevron-right" tone="muted" size="title" />}
          </PosPressable>
        );
      })}
      <PosPressable accessibilityRole="button" accessibilityLabel="Aggiungi account" onPress={onAdd} style={styles.row}>
        <View style={styles.placeholder}>
          <PosIcon name="plus" tone="muted" size="title" />
        </View>
        <PosText weight="medium">Aggiungi account</PosText>
      </PosPressable>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: spacing.sm },
  overline: { fontSize: fontSize.overline, lineHeight: line(fontSize.overline), letterSpacing: overlineTracking },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: LIST_ROW_PHONE_DP,
    paddingHorizontal: 12,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
  },
  placeholder: {
    width: LIST_LEAD_DP,
    height: LIST_LEAD_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: stroke.thin,
    borderStyle: 'dashed',
    borderColor: colors.settled,
    borderRadius: radius.full,
  },
});
