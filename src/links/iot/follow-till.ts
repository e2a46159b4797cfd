import type { GraphqlExecutor } from '../../api/graphql-executor';
import { MeDocument } from '../../api/operations/tills/identity';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { houseInstant } from '../../store/server-clock';
import { noteTakeOver, readTerminalClaimLost, writeTerminalClaimLost } from '../../store/settings/session-choice';
import type { TillSession } from '../../store/session/till-session';
import type { IotConnectionManager } from './connection-manager';
import type { IotConnectionState } from './connection-state';

const IDENTITY_RETRY_MS = 30_000;

interface FollowedTill {
  db: LocalDb;
  executor: GraphqlExecutor;
  manager: IotConnectionManager;
}

/** Keeps the link for as long as the device is this till, in front or not. Answers what ends it. */
export function followTill(
  { db, executor, manager }: FollowedTill,
  { locationId, terminalId }: Pick<TillSession, 'locationId' | 'terminalId'>,
): () => void {
  let isOver = false;
  let retry: ReturnType<typeof setTimeout> | undefined;

  async function begin(): Promise<void> {
    try {
      const { me } = await executor.execute(MeDocument);
      if (!isOver) void manager.start({ locationId, terminalId, userId: me.id });
    } catch (error) {
      if (isOver) return;
      log.warn('iot: identità operatore non ancora leggibile, riprovo', error);
      retry = setTimeout(() => void begin(), IDENTITY_RETRY_MS);
    }
  }

  let logged: IotConnectionState['connectionState'] | null = null;
  const stopWatching = manager.state.subscribe(() => {
    const state = manager.state.get();
    if (state.connectionState !== logged) {
      logged = state.connectionState;
      log.info('iot:', state.connectionState, state.role ?? 'ruolo non deciso', state.lastError ?? '');
    }
    void onceDiskIsWell(() => noteClaim(db, manager.state.get()));
  });
  const stopListening = subscribeToForeground(() => void manager.checkHealth('foreground'));
  void begin();

  return () => {
    isOver = true;
    clearTimeout(retry);
    stopWatching();
    stopListening();
    void manager.stop();
  };
}

/** Outlives the process: a till that another device holds prints nothing, whether it is linked or not. */
function noteClaim(db: LocalDb, { claimLost, connectionState }: IotConnectionState): void {
  const wasLost = readTerminalClaimLost(db);
  if (claimLost && !wasLost) {
    log.warn('iot: la cassa è stata presa da un altro dispositivo');
    writeTerminalClaimLost(db, true);
  } else if (!claimLost && wasLost && connectionState === 'connected') {
    log.info('iot: la cassa è di nuovo di questo dispositivo');
    noteTakeOver(db, houseInstant());
  }
}
