import { StyleSheet } from 'react-native';
import { PasswordForm } from '../../accounts/credentials/password-form';
import { Person } from '../../accounts/menu/person';
import type { TillAccount } from '../../accounts/session/linked-accounts/account-store';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { Stack } from '../../ui/kit/layout/stack';
import { LIST_LEAD_DP, LIST_ROW_PHONE_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { colors, shape, stroke } from '../../ui/kit/theme';
import type { AskedPassword } from './discarded-question';

interface DiscardedUnlockDialogProps {
  readers: readonly TillAccount[];
  /** Null while nobody is asked. */
  asked: AskedPassword | null;
  /** Null goes back to the choice. */
  onChoose: (userId: string | null) => void;
  onSubmit: (password: string) => void;
  onDismiss: () => void;
}

const LOCK = { name: 'lock', tone: 'primary' } as const;
const DIALOG_WIDTH_DP = 600;

/** Asks one of those who may see the discarded orders for their password. */
export function DiscardedUnlockDialog({ readers, asked, onChoose, onSubmit, onDismiss }: DiscardedUnlockDialogProps) {
  const reader = readers.find(({ userId }) => userId === asked?.userId);
  const window = {
    visible: asked !== null,
    title: 'Ordini scartati',
    icon: LOCK,
    width: DIALOG_WIDTH_DP,
    onDismiss,
  };
  const cancel = <PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />;

  if (!reader) {
    return (
      <PosDialog
        {...window}
        text="Gli ordini scartati si vedono con la password di chi ha il permesso. Scegli l’account."
        cancel={cancel}
      >
        <Stack>
          {readers.map(({ userId, displayName }) => (
            <PosPressable
              key={userId}
              accessibilityRole="button"
              accessibilityLabel={displayName}
              onPress={() => onChoose(userId)}
              style={styles.reader}
            >
              <Person name={displayName} meta={null} avatarSize={LIST_LEAD_DP} />
            </PosPressable>
          ))}
        </Stack>
      </PosDialog>
    );
  }

  return (
    <PosDialog
      {...window}
      text={`Inserisci la password di ${reader.displayName} per vedere gli ordini scartati.`}
      cancel={
        readers.length === 1 ? (
          cancel
        ) : (
          <PosButton label="Indietro" variant="outlined" color="neutral" onPress={() => onChoose(null)} />
        )
      }
    >
      <PasswordForm
        key={reader.userId}
        label="Mostra"
        busy={asked?.isChecking ?? false}
        refusal={asked?.refusal ?? null}
        onSubmit={onSubmit}
      />
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  reader: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: LIST_ROW_PHONE_DP,
    paddingHorizontal: 12,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
  },
});
