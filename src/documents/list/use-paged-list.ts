import { useRef, useState } from 'react';
import type { ServerPage } from '../../api/operations/customers/document-lists';
import { useRemoteQuery, type RemoteQueryState } from '../../ui/remote/use-remote-query';

export interface PagedList<Node> {
  /** Every node read so far. */
  state: RemoteQueryState<readonly Node[]>;
  hasMore: boolean;
  loadingMore: boolean;
  /** Why the last further page didn't come. */
  moreError: unknown;
  loadMore: () => void;
  refetch: () => void;
}

/** All pages read so far. The first one may have been read again together with those that stood below it. */
interface Pages<Node> {
  first: ServerPage<Node>;
  last: ServerPage<Node>;
  nodes: readonly Node[];
  loading: boolean;
  error: unknown;
}

/** Reads the first page when the key changes, and the others one by one when asked. Reading again reads all that show. */
export function usePagedList<Node>(
  key: string | null,
  readPage: (after: string | null) => Promise<ServerPage<Node>>,
): PagedList<Node> {
  const shown = useRef({ key, pages: 1 });
  const { state, refetch } = useRemoteQuery(key, () => {
    if (shown.current.key !== key) shown.current = { key, pages: 1 };
    return readPages(readPage, shown.current.pages);
  });
  const [known, setKnown] = useState<Pages<Node> | null>(null);
  const reading = useRef<ServerPage<Node> | null>(null);

  const again = () => void refetch();
  if (state.status !== 'ready') {
    return { state, hasMore: false, loadingMore: false, moreError: null, loadMore: () => {}, refetch: again };
  }

  const first = state.data;
  const pages =
    known?.first === first ? known : { first, last: first, nodes: first.nodes, loading: false, error: null };
  const { hasMore, endCursor } = pages.last;

  async function loadMore(): Promise<void> {
    if (reading.current === first || !hasMore || endCursor === null) return;
    reading.current = first;
    setKnown({ ...pages, loading: true, error: null });
    const answer = await readPage(endCursor).then(
      (last) => ({ last, nodes: [...pages.nodes, ...last.nodes] }),
      (error: unknown) => ({ error }),
    );
    if (reading.current === first) {
      reading.current = null;
      if ('last' in answer) shown.current.pages++;
    }
    setKnown((now) => (now?.first === first ? { ...now, ...answer, loading: false } : now));
  }

  return {
    state: { ...state, data: pages.nodes },
    hasMore,
    loadingMore: pages.loading,
    moreError: pages.error,
    loadMore: () => void loadMore(),
    refetch: again,
  };
}

async function readPages<Node>(
  readPage: (after: string | null) => Promise<ServerPage<Node>>,
  count: number,
): Promise<ServerPage<Node>> {
  let last = await readPage(null);
  const nodes = [...last.nodes];
  for (let read = 1; read < count && last.hasMore && last.endCursor !== null; read++) {
    last = await readPage(last.endCursor);
    nodes.push(...last.nodes);
  }
  return { ...last, nodes };
}
