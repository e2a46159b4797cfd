import { useLayoutEffect } from 'react';
import { joined } from '../../domain/joined';
import type { LocalDb } from '../../store/local-db';
import { readTillIdentity } from '../../store/session/till-identity';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { Observed } from '../../platform/observed';
import { useObserved } from '../../ui/kit/observed';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { handheldLabel } from './device-mode';

/** What the app bar and its neighbours show about the place where somebody is at work. */
export interface BarSources {
  /** The line under the title, such as the till and its location. */
  context: string;
  /** Whose field work raises alerts. */
  workLocationId: string | null;
  sync: { db: LocalDb; engine: SyncEngine; locationId: string } | null;
}

const published = new Observed<BarSources | null>(null);

export const useBarSources = (): BarSources | null => useObserved(published);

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
    published.set({
      context,
      workLocationId: workLocationId ?? locationId ?? null,
      sync: db && engine && locationId ? { db, engine, locationId } : null,
    });
    return () => published.set(null);
  }, [context, db, engine, locationId, workLocationId]);
  return null;
}

export function TillBarSources() {
  const { handheld, terminalName, locationName } = useStored(readTillIdentity);
  const device = handheld ? handheldLabel(terminalName) : terminalName;
  return <BarSourcesBinding context={joined(' · ', device, locationName)} {...useTill()} />;
}
