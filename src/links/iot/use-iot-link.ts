import { useEffect } from 'react';
import { iotSessionOf } from '../../accounts/bar/device-mode';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { TillSession } from '../../store/session/till-session';
import { useObserved } from '../../ui/kit/observed';
import { useTill } from '../../ui/navigation/till';
import type { IotConnectionState } from './connection-state';
import { followTill } from './follow-till';
import { iotConnectionManager } from './iot';

/** The till's link to the cloud's broker, kept while the component is mounted. A handheld leaves it to its mother till. */
export function useIotLink(session: TillSession): IotConnectionState {
  const { db } = useTill();
  const { locationId, terminalId } = session;
  const isTill = iotSessionOf(session) !== null;
  useEffect(
    () =>
      isTill
        ? followTill({ db, executor: graphqlExecutor, manager: iotConnectionManager }, { locationId, terminalId })
        : undefined,
    [db, isTill, locationId, terminalId],
  );
  return useObserved(iotConnectionManager.state);
}
