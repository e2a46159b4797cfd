import { useEffect } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { useTill } from '../../ui/navigation/till';
import { startIssueReporting, talkWithOffice } from './issue-reporting';

/** Tells the office what this device couldn't settle by itself, and does what it answers. */
export function useIssueReporting(): void {
  const { db, engine, locationId } = useTill();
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
