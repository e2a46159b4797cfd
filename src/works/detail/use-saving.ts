import { useState } from 'react';
import { log } from '../../platform/log';

/** Runs what is stored on this device. When that fails the dialog stays, with what was typed, and says so. */
export function useSaving(): [problem: string | null, save: (gesture: () => void) => void] {
  const [problem, setProblem] = useState<string | null>(null);
  const save = (gesture: () => void) => {
    setProblem(null);
    try {
      gesture();
    } catch (error) {
      log.error('interventi: gesto non salvato', error);
      setProblem('Non sono riuscito a salvare: riprova.');
    }
  };
  return [problem, save];
}
