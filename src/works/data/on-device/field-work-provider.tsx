import type { LocalDb } from '../../../store/local-db';
import type { SyncEngine } from '../../../sync/engine/sync-engine';
import { useTill } from '../../../ui/navigation/till';

/** Where the pages of field work read and write. */
export interface FieldWorkSource {
  db: LocalDb;
  engine: SyncEngine;
}

export const useFieldWorkSource = (): FieldWorkSource => useTill();
export const useFieldWorkSourceIfAny = useFieldWorkSource;
export const useLocalDb = (): LocalDb => useTill().db;
export { useFieldOnline } from './use-field-online';
