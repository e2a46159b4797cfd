import { callOnce } from '../../../api/call-once';
import type { GraphqlExecutor } from '../../../api/graphql-executor';
import {
  PosDissolveCompositionDocument,
  PosJoinTablesDocument,
  PosSetTableStatusDocument,
  PosSplitTableDocument,
} from '../../../api/operations/orders/floor';
import { TableStatus } from '../../../api/schema-enums';
import { log } from '../../../platform/log';
import { syncFloorTables } from '../../../store/catalogue/syncs/sync-floor-tables';
import type { LocalDb } from '../../../store/local-db';
import { structureFailureText } from './structure-failure';

/** What changes the room itself. The cloud owns it, so nothing of this ever waits in a queue. */
export type StructureGesture =
  | { kind: 'join'; childIds: readonly string[]; name: string }
  | { kind: 'split'; parentId: string; names: readonly string[] }
  /** Takes apart the join or the split that the table belongs to. */
  | { kind: 'undo'; tableId: string }
  | { kind: 'out_of_service'; tableId: string };

type GestureOf<Kind> = Extract<StructureGesture, { kind: Kind }>;

const SEND: {
  [Kind in StructureGesture['kind']]: (
    cloud: GraphqlExecutor,
    locationId: string,
    gesture: GestureOf<Kind>,
  ) => Promise<unknown>;
} = {
  join: (cloud, locationId, { childIds, name }) =>
    callOnce(cloud, PosJoinTablesDocument, { input: { locationId, childIds: [...childIds], name } }),
  split: (cloud, locationId, { parentId, names }) =>
    callOnce(cloud, PosSplitTableDocument, { input: { locationId, parentId, names: [...names] } }),
  undo: (cloud, locationId, { tableId }) =>
    callOnce(cloud, PosDissolveCompositionDocument, { input: { locationId, tableId } }),
  out_of_service: (cloud, locationId, { tableId }) =>
    callOnce(cloud, PosSetTableStatusDocument, { input: { id: tableId, locationId, status: TableStatus.Inactive } }),
};

const NOT_READ_AGAIN = 'Fatto, ma la sala non si è aggiornata: premi «Sincronizza» dal menu.';

/** Changes the room and reads it again. Answers what the operator should know of it, or null when all went well. */
export async function changeStructure<Kind extends StructureGesture['kind']>(
  cloud: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  gesture: GestureOf<Kind>,
): Promise<string | null> {
  try {
    await SEND[gesture.kind as Kind](cloud, locationId, gesture);
  } catch (error) {
    log.warn('sala: gesto di struttura rifiutato', error);
    // Only the answer may be lost, or a colleague has changed the room: nobody must sit down at a table that is gone.
    void readRoomAgain(cloud, db, locationId);
    return structureFailureText(error);
  }
  return (await readRoomAgain(cloud, db, locationId)) ? null : NOT_READ_AGAIN;
}

async function readRoomAgain(cloud: GraphqlExecutor, db: LocalDb, locationId: string): Promise<boolean> {
  try {
    const { status } = await syncFloorTables(cloud, db, locationId);
    return status === 'applied';
  } catch (error) {
    log.warn('sala: catalogo non riletto dopo il gesto', error);
    return false;
  }
}
