import { StyleSheet } from 'react-native';
import type { FloorTableView } from '../../../domain/floor/floor-table';
import { gridNotes, type TableActionPlan } from '../../../domain/floor/table-actions';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { LARGE_TARGET_DP } from '../../../ui/kit/sizes';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../../ui/kit/text/euro';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { BLOCK_TEXTS, undoReason, WAITING_TEXT } from './block-texts';

export interface TableCard {
  table: FloorTableView;
  /** Null without an open order. */
  billCents: number | null;
  plan: TableActionPlan;
}

export interface TableCardDialogProps {
  /** Null while nothing is asked. */
  card: TableCard | null;
  /** The room is being changed. */
  busy: boolean;
  onDismiss: () => void;
  onOpenBill: () => void;
  onJoin: () => void;
  onSplit: () => void;
  onUndo: () => void;
  onTakeOutOfService: () => void;
  onCancelOrder: () => void;
}

/** All that can be done with one table. */
export function TableCardDialog({ card, busy, onDismiss, onOpenBill, onCancelOrder, ...room }: TableCardDialogProps) {
  return (
    <PosDialog
      visible={card !== null}
      title={card?.table.name ?? ''}
      text={card && stateText(card)}
      page={card ? `${card.table.id} ${card.plan.layout} ${card.plan.cancelOrder}` : undefined}
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      {card && (
        <Stack>
          <PosButton label="Apri il conto" onPress={onOpenBill} />
          {card.plan.layout === 'plain' ? (
            <RoomTiles plan={card.plan} busy={busy} {...room} />
          ) : (
            <PosButton
              label={undoLabel(card.plan)}
              leadingIcon="rectangle-horizontal"
              variant="outlined"
              color="neutral"
              disabledReason={undoReason(card.plan, busy)}
              onPress={room.onUndo}
            />
          )}
          {card.plan.cancelOrder && (
            <PosButton label="Annulla ordine" variant="soft" color="error" onPress={onCancelOrder} />
          )}
        </Stack>
      )}
    </PosDialog>
  );
}

function stateText({ table, billCents }: TableCard): string {
  const bill = billCents === null ? 'conto aperto' : `conto aperto · ${formatEuro(billCents)}`;
  const state = table.hasOpenOrder ? bill : 'libero';
  return table.splitParent ? `${state} · parte di ${table.splitParent.name}` : state;
}

const undoLabel = ({ layout, parentName }: TableActionPlan): string =>
  layout === 'joined' ? 'Separa i tavoli' : `Riunisci ${parentName ?? 'il tavolo'}`;

type RoomTilesProps = Pick<TableCardDialogProps, 'busy' | 'onJoin' | 'onSplit' | 'onTakeOutOfService'> & {
  plan: TableActionPlan;
};

function RoomTiles({ plan, busy, onJoin, onSplit, onTakeOutOfService }: RoomTilesProps) {
  const tiles = [
    { ...LOOKS.join, action: plan.join, onPress: onJoin },
    { ...LOOKS.split, action: plan.split, onPress: onSplit },
    { ...LOOKS.out_of_service, action: plan.outOfService, onPress: onTakeOutOfService },
  ];
  const notes = gridNotes(plan).map(({ action, block }) =>
    action === null ? BLOCK_TEXTS[block] : `${LOOKS[action].label}: ${BLOCK_TEXTS[block]}`,
  );
  return (
    <>
      <Row>
        {tiles.map(({ label, icon, action, onPress }) => {
          const off = busy || !action.enabled;
          return (
            <Tile key={label} disabledReason={off ? '' : null} reasonHidden onPress={onPress} style={styles.tile}>
              <PosIcon name={icon} size="title" tone={off ? 'muted' : 'default'} />
              <PosText weight="medium" tone={off ? 'muted' : 'default'} numberOfLines={2} style={styles.label}>
                {label}
              </PosText>
            </Tile>
          );
        })}
      </Row>
      {(busy ? [WAITING_TEXT] : notes).map((note) => (
        <PosText key={note} variant="caption" tone="muted">
          {note}
        </PosText>
      ))}
    </>
  );
}

const LOOKS: Record<'join' | 'split' | 'out_of_service', { label: string; icon: IconName }> = {
  join: { label: 'Unisci', icon: 'combine' },
  split: { label: 'Dividi', icon: 'columns-2' },
  out_of_service: { label: 'Fuori servizio', icon: 'ban' },
};

const styles = StyleSheet.create({
  tile: { flex: 1, minHeight: LARGE_TARGET_DP, gap: spacing.xs },
  label: { textAlign: 'center' },
});
