import { createContext, use, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import type { PhoneCaller } from '../../platform/hands-free/link-to-phone';
import { handsFree } from '../../platform/hands-free/index';
import type { LocalDb } from '../../store/local-db';
import { fetchFirstContacts } from './first-contacts';
import { createPhoneConnection, type PhoneConnection, type PhoneState } from './phone-connection';

export interface CallConnection extends PhoneState, Pick<PhoneConnection, 'retry' | 'choose' | 'forget'> {}

const nothing = () => {};
const UNAVAILABLE: PhoneState = { status: 'unavailable', deviceName: null };
const NO_CONNECTION: PhoneConnection = {
  state: { get: () => UNAVAILABLE, subscribe: () => nothing },
  onCaller: () => nothing,
  retry: nothing,
  choose: nothing,
  forget: nothing,
  stop: nothing,
};

const Connection = createContext(NO_CONNECTION);

/** Keeps the chosen phone linked for as long as it is mounted, and writes down the calls. */
export function CallProvider({ db, children }: { db: LocalDb; children: ReactNode }) {
  const [connection] = useState(() => createPhoneConnection(db, handsFree));
  useEffect(() => {
    connection.retry();
    return connection.stop;
  }, [connection]);
  const isLinked = useSyncExternalStore(
    connection.state.subscribe,
    () => connection.state.get().status === 'connected',
  );
  useEffect(() => {
    if (isLinked) void fetchFirstContacts(db);
  }, [isLinked, db]);
  return <Connection value={connection}>{children}</Connection>;
}

export function useCallConnection(): CallConnection {
  const { state, retry, choose, forget } = use(Connection);
  return { ...useSyncExternalStore(state.subscribe, state.get, state.get), retry, choose, forget };
}

/** The listener must stay the same function. */
export function useCallers(listener: (caller: PhoneCaller) => void): void {
  const { onCaller } = use(Connection);
  useEffect(() => onCaller(listener), [onCaller, listener]);
}
