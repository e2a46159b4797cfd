import { useState, useSyncExternalStore } from 'react';
import type { LocalDb } from '../../../store/local-db';
import { subscribeFieldWork } from '../store/field-work-changes';
import { changeCount } from './change-count';
import { useFieldWorkSource } from './field-work-provider';
import type { FieldWorkSource } from './field-work-provider';

/**
 * Reads what the device holds, and again once something there may have changed or `asked` names something else. Until
 * then the answer stays the same object. With a work's id, the changes of other works don't count.
 */
export function useDeviceRead<Answer>(
  read: (db: LocalDb) => Answer,
  asked: readonly unknown[],
  workId: string | null = null,
): Answer {
  const source = useFieldWorkSource();
  const changes = useDeviceChanges(source, workId);
  return useKept(() => read(source.db), [source, ...changes, ...asked]);
}

const neverChanges = () => () => {};
const nothing = () => null;

/** Says something else after every change of the device's copy and of the outbox. */
export function useDeviceChanges(source: FieldWorkSource | null, workId: string | null = null): readonly unknown[] {
  const { subscribe = neverChanges, status = nothing } = source?.engine ?? {};
  const count = () => changeCount(workId);
  return [useSyncExternalStore(subscribe, status, status), useSyncExternalStore(subscribeFieldWork, count, count)];
}

/** Reads anew only when one of the causes is another. */
export function useKept<Answer>(read: () => Answer, causes: readonly unknown[]): Answer {
  const [answerTo] = useState(() => lastAnswer<Answer>());
  return answerTo(causes, read);
}

function lastAnswer<Answer>() {
  let last: { causes: readonly unknown[]; answer: Answer } | null = null;
  return (causes: readonly unknown[], read: () => Answer): Answer => {
    if (!last || last.causes.some((cause, index) => cause !== causes[index])) last = { causes, answer: read() };
    return last.answer;
  };
}
