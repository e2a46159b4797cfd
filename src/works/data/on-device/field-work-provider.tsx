import { createContext, use, useMemo, useSyncExternalStore } from 'react';
import type { ReactNode } from 'react';
import type { LocalDb } from '../../../store/local-db';
import type { SyncEngine } from '../../../sync/engine/sync-engine';

/** Where the pages of field work read and write. */
export interface FieldWorkSource {
  db: LocalDb;
  engine: SyncEngine;
}

const Source = createContext<FieldWorkSource | null>(null);

export function FieldWorkProvider({ db, engine, children }: FieldWorkSource & { children?: ReactNode }) {
  const source = useMemo(() => ({ db, engine }), [db, engine]);
  return <Source value={source}>{children}</Source>;
}

/** Null where no provider stands above. */
export const useFieldWorkSourceIfAny = (): FieldWorkSource | null => use(Source);

export function useFieldWorkSource(): FieldWorkSource {
  const source = use(Source);
  if (!source) throw new Error('FieldWorkProvider is missing above this screen');
  return source;
}

export const useLocalDb = (): LocalDb => useFieldWorkSource().db;

/** Whether the cloud answered the last time it was tried. */
export function useFieldOnline(): boolean {
  const { engine } = useFieldWorkSource();
  const isOnline = () => engine.status().online;
  return useSyncExternalStore(engine.subscribe, isOnline, isOnline);
}
