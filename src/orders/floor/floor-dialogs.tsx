import { CoversDialog } from '../covers/covers-dialog';
import type { Room } from '../reservations/reservation-place';
import { ReservationsDialog } from '../reservations/reservations-dialog';
import type { TodaysReservations } from '../reservations/use-todays-reservations';
import { tableTitle } from '../where-of';
import { CounterDialog } from './counter-dialog';
import type { FloorData } from './floor-data';
import type { FloorPage, FloorState } from './floor-page';
import { StructureDialogs } from './structure/structure-dialogs';

interface FloorDialogsProps {
  page: FloorPage;
  state: FloorState;
  online: boolean;
  reservations: TodaysReservations;
}

/** Every question of the floor. */
export function FloorDialogs({ page, state, online, reservations }: FloorDialogsProps) {
  const { floor, dialog } = state;
  const table = dialog?.kind === 'covers' ? dialog.table : null;
  return (
    <>
      <StructureDialogs page={page} state={state} online={online} />
      <CoversDialog
        visible={table !== null}
        tableName={table?.name ?? ''}
        coverPriceCents={floor.cover?.priceCents ?? null}
        problem={state.failure}
        onCancel={page.closeDialog}
        onConfirm={(people) => page.seat(table!.id, people)}
      />
      <CounterDialog
        visible={dialog?.kind === 'counter'}
        floor={floor}
        newOrderDisabledReason={newOrderDisabledReason(floor)}
        onOpen={page.openRegister}
        onNew={() => page.openRegister(null)}
        onDismiss={page.closeDialog}
      />
      {floor.canReadReservations && (
        <ReservationsDialog
          visible={dialog?.kind === 'reservations'}
          reservations={reservations}
          room={roomOf(floor)}
          writeBlockedReason={writeBlockedReason(floor)}
          onDismiss={page.closeDialog}
          onArrived={page.welcome}
        />
      )}
    </>
  );
}

/** Guests may be booked on a table that isn't laid yet. */
const roomOf = ({ tableNames, ordersByTable }: FloorData): Room => ({
  tableName: (id) => {
    const name = tableNames.get(id);
    return name === undefined ? null : tableTitle(name);
  },
  isTableFree: (id) => !ordersByTable.has(id),
});

function writeBlockedReason({ canWrite, canWriteReservations }: FloorData): string | null {
  if (!canWriteReservations) return 'ti manca il permesso reservation.write';
  return canWrite ? null : 'ti manca il permesso order.write';
}

function newOrderDisabledReason({ canWrite, canOpenCounter }: FloorData): string | undefined {
  if (!canWrite) return 'ti manca il permesso order.write';
  return canOpenCounter ? undefined : 'il tuo profilo non può aprire il Banco';
}
