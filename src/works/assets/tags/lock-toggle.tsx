import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';

interface LockToggleProps {
  lock: boolean;
  hint: string;
  onToggle: () => void;
}

export const LockToggle = ({ lock, hint, onToggle }: LockToggleProps) => (
  <PosPressable
    accessibilityRole="checkbox"
    accessibilityLabel="Blocca il tag"
    accessibilityState={{ checked: lock }}
    onPress={onToggle}
    style={styles.card}
  >
    <PosIcon name={lock ? 'square-check' : 'square'} tone={lock ? 'primary' : 'muted'} size="title" />
    <View style={styles.texts}>
      <PosText weight="medium">Blocca il tag</PosText>
      <PosText variant="caption" tone="muted">
        {hint}
      </PosText>
    </View>
  </PosPressable>
);

interface LockDialogProps {
  visible: boolean;
  onCancel: () => void;
  onLock: () => void;
}

export const LockDialog = ({ visible, onCancel, onLock }: LockDialogProps) => (
  <PosDialog
    visible={visible}
    title="Bloccare i tag?"
    text="Il tag verrà bloccato per sempre: non si potrà più riscrivere né togliere il blocco."
    onDismiss={onCancel}
    cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    actions={<PosButton label="Blocca" onPress={onLock} />}
  />
);

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
  },
  texts: { flex: 1 },
});
