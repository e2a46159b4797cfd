import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EnterButton } from '../../ui/kit/controls/enter-button';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { useIsPhone } from '../../ui/kit/screen-class';
import { LARGE_TARGET_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface CoversDialogProps {
  visible: boolean;
  tableName: string;
  /** Null where guests pay no cover. */
  coverPriceCents: number | null;
  initialPeople?: number;
  title?: string;
  confirmLabel?: string;
  /** Why the last answer has led to nothing. */
  problem?: string | null;
  onCancel: () => void;
  onConfirm: (people: number) => void;
}

const MAX_COVERS = 99;
const QUICK_CHOICES = [1, 2, 3, 4, 6, 8];

/** Asks how many guests sit at a table. */
export function CoversDialog({
  visible,
  tableName,
  coverPriceCents,
  initialPeople = 1,
  title = `${tableName} · quanti coperti?`,
  confirmLabel = 'Apri il tavolo',
  problem,
  onCancel,
  onConfirm,
}: CoversDialogProps) {
  const isPhone = useIsPhone();
  /** Null until somebody touches the number: what a colleague has counted meanwhile then stays. */
  const [counted, setCount] = useState<number | null>(null);
  const count = counted ?? initialPeople;
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setCount(null);
  }

  return (
    <PosDialog
      visible={visible}
      title={title}
      problem={problem}
      onDismiss={onCancel}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
      actions={<EnterButton label={confirmLabel} onPress={() => onConfirm(count)} />}
    >
      <View style={styles.stepper}>
        <PosButton
          label="−"
          variant="outlined"
          color="neutral"
          disabledReason={count > 0 ? null : 'non può essere negativo'}
          onPress={() => setCount((before) => Math.max(0, (before ?? initialPeople) - 1))}
          style={styles.step}
        />
        <PosText variant="display" weight="bold" accessibilityLiveRegion="polite" style={styles.count}>
          {count}
        </PosText>
        <PosButton
          label="+"
          variant="outlined"
          color="neutral"
          disabledReason={count < MAX_COVERS ? null : `massimo ${MAX_COVERS}`}
          onPress={() => setCount((before) => Math.min(MAX_COVERS, (before ?? initialPeople) + 1))}
          style={styles.step}
        />
      </View>
      <View style={styles.choices}>
        {QUICK_CHOICES.map((choice) => (
          <Tile
            key={choice}
            selected={choice === count}
            onPress={() => setCount(choice)}
            style={isPhone ? styles.thirdOfRow : styles.choice}
          >
            <PosText weight="medium">{choice}</PosText>
          </Tile>
        ))}
      </View>
      <PosText variant="caption" tone="muted">
        {coverPriceCents === null
          ? 'Questa sede non ha il coperto: la riga non viene aggiunta.'
          : `Coperto ${formatEuro(coverPriceCents)} a persona.`}
      </PosText>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  stepper: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  step: { width: LARGE_TARGET_DP, height: LARGE_TARGET_DP },
  count: { minWidth: LARGE_TARGET_DP, textAlign: 'center' },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, marginVertical: spacing.md },
  choice: { flex: 1 },
  thirdOfRow: { flexGrow: 1, flexBasis: '30%' },
});
