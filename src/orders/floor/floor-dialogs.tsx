import { CoversDialog } from '../covers/covers-dialog';
import { CounterDialog } from './counter-dialog';
import type { FloorData } from './floor-data';
import type { FloorPage, FloorState } from './floor-page';
import { SplitTableDialog, type SplitGroupView } from './split-table-dialog';

/** Every question of the floor. */
export function FloorDialogs({ page, state: { floor, dialog } }: { page: FloorPage; state: FloorState }) {
  const table = dialog?.kind === 'covers' ? dialog.table : null;
  return (
    <>
      <CoversDialog
        visible={table !== null}
        tableName={table?.name ?? ''}
        coverPriceCents={floor.cover?.priceCents ?? null}
        onCancel={page.closeDialog}
        onConfirm={(people) => page.seat(table!.id, people)}
      />
      <SplitTableDialog
        group={dialog?.kind === 'split' ? splitGroup(floor, dialog.parentId) : null}
        onOpenBill={page.pressTable}
        onDismiss={page.closeDialog}
      />
      <CounterDialog
        visible={dialog?.kind === 'counter'}
        floor={floor}
        newOrderDisabledReason={newOrderDisabledReason(floor)}
        onOpen={page.openRegister}
        onNew={() => page.openRegister(null)}
        onDismiss={page.closeDialog}
      />
    </>
  );
}

function newOrderDisabledReason({ canWrite, canOpenCounter }: FloorData): string | undefined {
  if (!canWrite) return 'ti manca il permesso order.write';
  return canOpenCounter ? undefined : 'il tuo profilo non può aprire il Banco';
}

function splitGroup({ tables, ordersByTable }: FloorData, parentId: string): SplitGroupView | null {
  const parts = tables.filter(({ splitParent }) => splitParent?.id === parentId);
  if (parts.length === 0) return null;
  return {
    parentName: parts[0]!.splitParent!.name,
    parts: parts.map(({ id, name }) => ({
      id,
      name,
      billCents: ordersByTable.get(id)?.reduce((sum, { totalCents }) => sum + totalCents, 0) ?? null,
    })),
  };
}
