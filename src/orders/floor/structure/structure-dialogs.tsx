import type { FloorTableView } from '../../../domain/floor/floor-table';
import { byName } from '../../../domain/floor/split-groups';
import { joinCandidates, planTableActions } from '../../../domain/floor/table-actions';
import { CancelOrderPrompt } from '../../cancel/cancel-order-prompt';
import type { FloorData } from '../floor-data';
import type { FloorDialog, FloorPage, FloorState } from '../floor-page';
import { tableViews } from '../plan/floor-plan';
import { BLOCK_TEXTS } from './block-texts';
import { JoinDialog } from './join-dialog';
import { SplitDialog } from './split-dialog';
import { SplitTableDialog, type SplitGroupView } from './split-table-dialog';
import { TableCardDialog, type TableCard } from './table-card-dialog';

interface StructureDialogsProps {
  page: FloorPage;
  state: FloorState;
  online: boolean;
}

/** The questions about a table itself. Each follows the room while it is open. */
export function StructureDialogs({ page, state: { floor, dialog, busy }, online }: StructureDialogsProps) {
  const views = tableViews(floor);
  const tableOf = (kind: FloorDialog['kind']) =>
    (dialog?.kind === kind && 'tableId' in dialog && views.find(({ id }) => id === dialog.tableId)) || null;
  const [card, joined, split] = [tableOf('card'), tableOf('join'), tableOf('split')];
  /** Somebody may sit down while the question stands there. */
  const offReason = (table: FloorTableView | null, action: 'join' | 'split') => {
    const block = table && planTableActions(table, views, { online })[action].block;
    return block && BLOCK_TEXTS[block];
  };
  const askToCancel = (tableId: string) => {
    const order = firstOrder(floor, tableId);
    if (!order) return page.closeDialog();
    page.askToCancel({ id: order.id, title: floor.tableNames.get(tableId) ?? '' });
  };
  return (
    <>
      <TableCardDialog
        card={card && tableCard(floor, views, card, online)}
        busy={busy}
        onDismiss={page.closeDialog}
        onOpenBill={() => page.pressTable(card!.id)}
        onJoin={() => page.ask({ kind: 'join', tableId: card!.id })}
        onSplit={() => page.ask({ kind: 'split', tableId: card!.id })}
        onUndo={() => void page.changeRoom({ kind: 'undo', tableId: card!.id })}
        onTakeOutOfService={() => void page.changeRoom({ kind: 'out_of_service', tableId: card!.id })}
        onCancelOrder={() => askToCancel(card!.id)}
      />
      <SplitTableDialog
        group={dialog?.kind === 'parts' ? splitGroup(floor, views, dialog.parentId) : null}
        canManage={floor.canWrite}
        online={online}
        busy={busy}
        onDismiss={page.closeDialog}
        onOpenBill={page.pressTable}
        onCancelOrder={askToCancel}
        onUndo={(tableId) => void page.changeRoom({ kind: 'undo', tableId })}
      />
      <JoinDialog
        visible={joined !== null}
        table={joined}
        candidates={joined ? joinCandidates(joined, views) : []}
        offReason={offReason(joined, 'join')}
        onDismiss={page.closeDialog}
        onConfirm={(childIds, name) => {
          page.closeDialog();
          void page.changeRoom({ kind: 'join', childIds, name });
        }}
      />
      <SplitDialog
        visible={split !== null}
        tableName={split?.name ?? ''}
        offReason={offReason(split, 'split')}
        onDismiss={page.closeDialog}
        onConfirm={(names) => {
          page.closeDialog();
          void page.changeRoom({ kind: 'split', parentId: split!.id, names });
        }}
      />
      <CancelOrderPrompt
        target={dialog?.kind === 'cancel' ? dialog.target : null}
        onConfirm={(target) => void page.cancelOrder(target)}
        onDismiss={page.closeDialog}
      />
    </>
  );
}

/** The order that a tap on the table opens. */
const firstOrder = ({ ordersByTable }: FloorData, tableId: string) => ordersByTable.get(tableId)?.[0];

const billOf = (floor: FloorData, tableId: string) => firstOrder(floor, tableId)?.totalCents ?? null;

const tableCard = (
  floor: FloorData,
  views: readonly FloorTableView[],
  table: FloorTableView,
  online: boolean,
): TableCard => ({ table, billCents: billOf(floor, table.id), plan: planTableActions(table, views, { online }) });

function splitGroup(floor: FloorData, views: readonly FloorTableView[], parentId: string): SplitGroupView | null {
  const parts = views.filter(({ splitParent }) => splitParent?.id === parentId).sort(byName);
  if (parts.length === 0) return null;
  return {
    parentName: parts[0]!.splitParent!.name,
    parts: parts.map(({ id, name, hasOpenOrder }) => ({ id, name, hasOpenOrder, billCents: billOf(floor, id) })),
  };
}
