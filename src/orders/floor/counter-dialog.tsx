import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { elapsedText } from '../elapsed-text';
import { orderNumberText } from '../order-texts';
import type { FloorData } from './floor-data';

export interface CounterDialogProps {
  visible: boolean;
  floor: Pick<FloorData, 'readAt' | 'counterOrders' | 'otherChannelCount'>;
  newOrderDisabledReason?: string;
  onOpen: (orderId: string) => void;
  onNew: () => void;
  onDismiss: () => void;
}

/** The orders that are open at the counter. */
export function CounterDialog({
  visible,
  floor,
  newOrderDisabledReason,
  onOpen,
  onNew,
  onDismiss,
}: CounterDialogProps) {
  const { readAt, counterOrders, otherChannelCount } = floor;
  const shieldOf = useMovedRowsShield(counterOrders.map(({ id }) => id));
  return (
    <PosDialog
      visible={visible}
      title="Al banco"
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <Stack>
        <PosButton label="+ Nuovo al banco" disabledReason={newOrderDisabledReason} onPress={onNew} />
        {counterOrders.length === 0 && (
          <PosText variant="caption" tone="muted">
            Nessun ordine aperto al banco.
          </PosText>
        )}
        {counterOrders.map(({ id, displayNumber, totalCents, createdAt }) => (
          <Tile key={id} onPress={() => onOpen(id)} style={[styles.order, shieldOf(id)]}>
            <PosText weight="medium">{orderNumberText(displayNumber)}</PosText>
            <PosText weight="medium">{formatEuro(totalCents)}</PosText>
            <PosText variant="caption" tone="muted">
              {elapsedText(new Date(createdAt), readAt)}
            </PosText>
          </Tile>
        ))}
        {otherChannelCount > 0 && (
          <PosText variant="caption" tone="muted">
            {otherChannelsText(otherChannelCount)}
          </PosText>
        )}
      </Stack>
    </PosDialog>
  );
}

/** Where these are, since nobody finds them here. */
const otherChannelsText = (count: number) =>
  count === 1
    ? 'Un altro ordine aperto senza tavolo non è al banco: è asporto o domicilio.'
    : `Altri ${count} ordini aperti senza tavolo non sono al banco: sono asporto o domicilio.`;

const styles = StyleSheet.create({
  order: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md, paddingHorizontal: spacing.md },
});
