import { useLayoutEffect, useSyncExternalStore } from 'react';
import type { LocalDb } from '../../store/local-db';
import { readTillIdentity } from '../../store/session/till-identity';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { handheldLabel } from './device-mode';

/** What the app bar and its neighbours show about the place where somebody is at work. */
export interface BarSources {
  /** The line under the title, such as the till and its location. */
  context: string;
  /** Whose field work raises alerts. */
  workLocationId: string | null;
  sync: { db: LocalDb; engine: SyncEngine; locationId: string } | null;
}

let sources: BarSources | null = null;
const watchers = new Set<() => void>();

function publish(next: BarSources | null): void {
  if (next === sources) return;
  sources = next;
  for (const watcher of watchers) watcher();
}

function subscribe(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

const current = () => sources;

export const useBarSources = (): BarSources | null => useSyncExternalStore(subscribe, current, current);

export interface BarSourcesBindingProps {
  context: string;
  db?: LocalDb | null;
  engine?: SyncEngine | null;
  locationId?: string | null;
  workLocationId?: string | null;
}

/** Publishes while it is mounted, and draws nothing. One place of work stands at a time. */
export function BarSourcesBinding({ context, db, engine, locationId, workLocationId }: BarSourcesBindingProps): null {
  // Before the screen is drawn, or a change of place would flash an empty bar.
  useLayoutEffect(() => {
    publish({
      context,
      workLocationId: workLocationId ?? locationId ?? null,
      sync: db && engine && locationId ? { db, engine, locationId } : null,
    });
    return () => publish(null);
  }, [context, db, engine, locationId, workLocationId]);
  return null;
}

export interface TillBarSourcesProps {
  db: LocalDb;
  engine: SyncEngine;
  locationId: string;
}

export function TillBarSources(sync: TillBarSourcesProps) {
  const { handheld, terminalName, locationName } = readTillIdentity(sync.db);
  const device = handheld ? handheldLabel(terminalName) : terminalName;
  return <BarSourcesBinding context={[device, locationName].filter(Boolean).join(' · ')} {...sync} />;
}
