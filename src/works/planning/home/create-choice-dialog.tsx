import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Stack } from '../../../ui/kit/layout/stack';
import { CHOICE_CARD_DP } from '../../../ui/kit/sizes';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';

export type CreatedKind = 'intervention' | 'task';

const OPTIONS = [
  {
    kind: 'intervention',
    icon: 'wrench',
    title: 'Intervento',
    text: 'Per un cliente, con un indirizzo dove andare.',
  },
  { kind: 'task', icon: 'clipboard-list', title: 'Mansione', text: 'Lavoro interno, senza cliente.' },
] as const;

interface CreateChoiceDialogProps {
  onPick: (kind: CreatedKind) => void;
  onClose: () => void;
}

export function CreateChoiceDialog({ onPick, onClose }: CreateChoiceDialogProps) {
  return (
    <PosDialog
      visible
      title="Cosa vuoi creare?"
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
    >
      <Stack>
        {OPTIONS.map(({ kind, icon, title, text }) => (
          <PosPressable
            key={kind}
            accessibilityRole="button"
            accessibilityLabel={`${title}. ${text}`}
            onPress={() => onPick(kind)}
            style={styles.option}
          >
            <PosIcon name={icon} tone="primary" size="display" />
            <View style={styles.texts}>
              <PosText weight="bold">{title}</PosText>
              <PosText tone="muted">{text}</PosText>
            </View>
            <PosIcon name="chevron-right" tone="muted" size="title" />
          </PosPressable>
        ))}
      </Stack>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: CHOICE_CARD_DP,
    padding: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  texts: { flex: 1 },
});
