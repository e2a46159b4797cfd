import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { onCloudReturn } from '../../api/cloud-line';
import { serverAnswered } from '../../api/graphql-executor';

/** What a page knows of something that only the cloud has. */
export type RemoteQueryState<Data> =
  | { status: 'loading' }
  | { status: 'ready'; data: Data; refreshing: boolean }
  | { status: 'error'; error: unknown };

const LOADING = { status: 'loading' } as const;

/**
 * Reads when the key changes, and when asked again. Only the read that started last may say anything: an answer that
 * comes after another question was asked, or after the page went away, is dropped. Nothing is read while the key is null.
 */
export function useRemoteQuery<Data>(
  key: string | null,
  read: () => Promise<Data>,
): { state: RemoteQueryState<Data>; refetch: () => Promise<void> } {
  const [state, setState] = useState<RemoteQueryState<Data>>(LOADING);
  const [shownKey, setShownKey] = useState(key);
  // Never one page's data under another page's name, not even for one drawing.
  if (key !== null && key !== shownKey) {
    setShownKey(key);
    setState(LOADING);
  }

  const latest = useRef(read);
  useLayoutEffect(() => {
    latest.current = read;
  });
  const question = useRef(0);
  const dropAnswers = useCallback(() => void question.current++, []);

  const ask = useCallback(async () => {
    const mine = ++question.current;
    const answer = (next: RemoteQueryState<Data>) => {
      if (mine === question.current) setState(next);
    };
    try {
      answer({ status: 'ready', data: await latest.current(), refreshing: false });
    } catch (error) {
      answer({ status: 'error', error });
    }
  }, []);

  useEffect(() => {
    if (key !== null) void ask();
    return dropAnswers;
  }, [key, ask, dropAnswers]);

  const refetch = useCallback(() => {
    setState((last) => (last.status === 'ready' ? { ...last, refreshing: true } : LOADING));
    return ask();
  }, [ask]);

  // A page that couldn't be read for want of a network is read when there is one.
  const hasFailed = state.status === 'error' && !serverAnswered(state.error);
  useEffect(
    () => (hasFailed && key !== null ? onCloudReturn(() => void refetch()) : undefined),
    [hasFailed, key, refetch],
  );

  return { state, refetch };
}
