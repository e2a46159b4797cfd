import { documentErrorText, documentsErrorTitle } from '../../sync/refusals/document-error-text';
import { useIsPhone } from '../../ui/kit/screen-class';
import { ListRow } from '../../ui/pages/list/list-row';
import { ListScreen, type ListScreenProps } from '../../ui/pages/list/list-screen';
import type { RemoteQueryState } from '../../ui/remote/use-remote-query';
import { saysText, type DocumentRow } from './document-rows';

const NOTHING_FOUND = 'Nessun risultato.';

interface DocumentListProps<Node> extends Pick<ListScreenProps<Node>, 'more' | 'onTab' | 'search' | 'tab' | 'tabs'> {
  list: { state: RemoteQueryState<readonly Node[]>; refetch: () => void };
  toRow: (node: Node) => DocumentRow;
  /** Keeps the rows that say this; the cloud has searched where it is absent. */
  filter?: string;
  summaryOf?: (shown: readonly Node[]) => string;
  emptyTitle: string;
}

export function DocumentList<Node>({
  list: { state, refetch },
  toRow,
  filter = '',
  summaryOf,
  more,
  emptyTitle,
  ...frame
}: DocumentListProps<Node>) {
  const nodes = state.status === 'ready' ? state.data : [];
  const shown = filter.trim() ? nodes.filter((node) => saysText(toRow(node), filter)) : nodes;
  const error =
    state.status === 'error'
      ? { title: documentsErrorTitle(state.error), text: documentErrorText(state.error) }
      : undefined;
  return (
    <ListScreen
      {...frame}
      state={state.status}
      error={error}
      onRetry={refetch}
      data={shown}
      extraData={useIsPhone()}
      keyExtractor={(node) => toRow(node).key}
      renderRow={(node) => {
        const { key: _key, ...row } = toRow(node);
        return <ListRow {...row} />;
      }}
      summary={shown.length > 0 ? summaryOf?.(shown) : 'Nessun risultato fra i documenti caricati.'}
      more={more}
      empty={more ? undefined : { icon: 'file-text', title: frame.search?.value.trim() ? NOTHING_FOUND : emptyTitle }}
    />
  );
}
