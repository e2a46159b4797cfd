import { useSyncExternalStore } from 'react';
import { useTill } from '../../../ui/navigation/till';

/** Whether the cloud answered the last time it was tried. */
export function useFieldOnline(): boolean {
  const { engine } = useTill();
  const isOnline = () => engine.status().online;
  return useSyncExternalStore(engine.subscribe, isOnline, isOnline);
}
