import { memo, useDeferredValue, useMemo } from 'react';
import { useShownWorks } from '../home/use-shown-works';
import { listFormState, type WorkViewFilter } from '../home/view-filter';
import { showsUpcomingOnly, workListItems } from './list-items';
import { useRowHeights } from './row-heights';
import { useHasTable } from './use-has-table';
import { WorkPhoneList } from './work-phone-list';
import { WorkTable } from './work-table';

interface WorkListProps {
  timeZone: string;
  today: string;
  customerNames: ReadonlyMap<string, string>;
  onOpenWork: (workId: string) => void;
  reloadToken: number;
  filter: WorkViewFilter;
  active: boolean;
}

/** The cloud's works of a location, from today on. */
export const WorkList = memo(function WorkList({
  timeZone,
  today,
  customerNames,
  onOpenWork,
  reloadToken,
  filter,
  active,
}: WorkListProps) {
  const { state: answer, refetch } = useShownWorks({
    timeZone,
    active,
    reloadToken,
    filter: listFormState(filter, today),
    kind: filter.kind,
  });
  // Whoever goes on typing doesn't wait until the last answer is drawn.
  const state = useDeferredValue(answer);
  const works = state.status === 'ready' ? state.data : null;
  const items = useMemo(
    () => (works ? workListItems(works, { filter, today, timeZone, customerNames }) : []),
    [works, filter, today, timeZone, customerNames],
  );
  const List = useHasTable() ? WorkTable : WorkPhoneList;
  return (
    <List
      {...useRowHeights()}
      {...{ items, onOpenWork }}
      read={state}
      onRetry={() => void refetch()}
      footNote={showsUpcomingOnly(filter) ? 'Gli interventi passati e quelli fatti sono nel filtro «Stato».' : null}
    />
  );
});
