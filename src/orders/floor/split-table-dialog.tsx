import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface SplitGroupView {
  parentName: string;
  /** A part without an open order has no bill. */
  parts: readonly { id: string; name: string; billCents: number | null }[];
}

export interface SplitTableDialogProps {
  /** Null while nothing is asked. */
  group: SplitGroupView | null;
  onOpenBill: (tableId: string) => void;
  onDismiss: () => void;
}

const openText = (count: number) => ['nessun conto aperto', '1 conto aperto'][count] ?? `${count} conti aperti`;

/** Which part of a split table? */
export function SplitTableDialog({ group, onOpenBill, onDismiss }: SplitTableDialogProps) {
  const { parentName = '', parts = [] } = group ?? {};
  const openCount = parts.filter(({ billCents }) => billCents !== null).length;
  return (
    <PosDialog
      visible={group !== null}
      title={parentName}
      text={`diviso in ${parts.length} · ${openText(openCount)}`}
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <View style={styles.parts}>
        {parts.map(({ id, name, billCents }) => (
          <Tile
            key={id}
            accessibilityLabel={name}
            tone={billCents === null ? 'neutral' : 'primary'}
            onPress={() => onOpenBill(id)}
            style={styles.part}
          >
            <PosText weight="bold">{name}</PosText>
            <PosText>{billCents === null ? 'Libero' : 'Ordine'}</PosText>
            {billCents !== null && <PosText weight="medium">{formatEuro(billCents)}</PosText>}
          </Tile>
        ))}
      </View>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  parts: { gap: spacing.sm },
  part: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md, paddingHorizontal: spacing.md },
});
