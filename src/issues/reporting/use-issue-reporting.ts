import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { startIssueReporting, talkWithOffice } from './issue-reporting';

/** Tells the office what this device couldn't settle by itself, and does what it answers. */
export function useIssueReporting(db: LocalDb, engine: SyncEngine, locationId: string): void {
  useEffect(
    () =>
      startIssueReporting({
        report: () => talkWithOffice(graphqlExecutor, db, engine),
        onForeground: subscribeToForeground,
      }),
    // Another location has another office.
    [db, engine, locationId],
  );
}
