import { createContext, use, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { handsFree } from '../../platform/hands-free/index';
import { graphqlExecutor } from '../../api/execute-graphql';
import { useObserved } from '../../ui/kit/observed';
import { useTill } from '../../ui/navigation/till';
import { CallAtHand, type RungCall } from './call-at-hand';
import { lookUpAgain, refreshCallers } from './callers-lists';
import { createPhoneConnection, type PhoneConnection, type PhoneState } from './phone-connection';

export interface CallConnection extends PhoneState, Pick<PhoneConnection, 'retry' | 'choose' | 'forget'> {}

const nothing = () => {};
const UNAVAILABLE: PhoneState = { status: 'unavailable', deviceName: null };
const NO_CONNECTION: PhoneConnection = {
  state: { get: () => UNAVAILABLE, subscribe: () => nothing },
  atHand: new CallAtHand(),
  retry: nothing,
  choose: nothing,
  forget: nothing,
  stop: nothing,
};

const Connection = createContext(NO_CONNECTION);

/** Keeps the chosen phone linked for as long as it is mounted, and writes down the calls. */
export function CallProvider({ children }: { children: ReactNode }) {
  const { db } = useTill();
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
    if (isLinked) void refreshCallers(graphqlExecutor, db);
  }, [isLinked, db]);
  const caller = useObserved(connection.atHand)?.caller;
  useEffect(() => {
    if (caller) void lookUpAgain(graphqlExecutor, db, caller.number);
  }, [caller, db]);
  return <Connection value={connection}>{children}</Connection>;
}

export function useCallConnection(): CallConnection {
  const { state, retry, choose, forget } = use(Connection);
  return { ...useSyncExternalStore(state.subscribe, state.get, state.get), retry, choose, forget };
}

export function useCallAtHand(): { call: RungCall | null; show: CallAtHand['show'] } {
  const { atHand } = use(Connection);
  return { call: useObserved(atHand), show: atHand.show };
}
