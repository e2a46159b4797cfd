import { useMemo, useSyncExternalStore } from 'react';
import type { RegisterActions, RegisterActionsFeed } from './register-action';

/** The actions for the lines selected now. Only a change of the one line that buttons can act on draws them again. */
export function useRegisterActions({ base, selection, build }: RegisterActionsFeed): RegisterActions {
  const soleLine = () => {
    const [id, ...others] = selection.get();
    return id !== undefined && others.length === 0 ? id : null;
  };
  const itemId = useSyncExternalStore(selection.subscribe, soleLine, soleLine);
  return useMemo(() => (itemId === null ? base : { ...base, ...build([itemId]) }), [base, build, itemId]);
}
