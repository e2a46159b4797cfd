import { useCallback, useState } from 'react';
import { useOneAtATime } from '../../../ui/use-one-at-a-time';

type WriteResult<Value> = { ok: true; value: Value } | { ok: false };

export interface Writer {
  busy: boolean;
  /** Why the last write failed, until the next one starts. */
  error: unknown;
  /** Never throws. While another write is under way nothing is written. */
  run<Value>(task: () => Promise<Value>): Promise<WriteResult<Value>>;
  clear(): void;
}

/** Sends what a form changes, one change at a time. */
export function useWriter(): Writer {
  const [busy, runAlone] = useOneAtATime();
  const [error, setError] = useState<unknown>(null);
  const run = useCallback(
    async <Value>(task: () => Promise<Value>) => {
      let result: WriteResult<Value> = { ok: false };
      await runAlone(async () => {
        setError(null);
        try {
          result = { ok: true, value: await task() };
        } catch (failure) {
          setError(failure);
        }
      });
      return result;
    },
    [runAlone],
  );
  const clear = useCallback(() => setError(null), []);
  return { busy, error, run, clear };
}
