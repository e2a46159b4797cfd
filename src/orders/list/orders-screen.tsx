import { useFocusEffect } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { sessionFor, useTillAccounts, verifyPassword } from '../../accounts/session/linked-accounts/till-accounts';
import { graphqlExecutor } from '../../api/execute-graphql';
import { readTables } from '../../store/catalogue/readers/places';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { ListRow } from '../../ui/pages/list/list-row';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { useStored } from '../../ui/use-stored';
import { CancelOrderPrompt } from '../cancel/cancel-order-prompt';
import type { CancelTarget } from '../cancel/cancel-question';
import { DiscardedQuestion } from '../discarded/discarded-question';
import { DiscardedUnlockDialog } from '../discarded/discarded-unlock-dialog';
import { discardedReaders } from '../discarded/read-discarded-orders';
import {
  LOCAL_TABS,
  NOTHING_FOUND,
  orderRow,
  ORDER_TABS,
  rowDetails,
  rowsSummary,
  searchRows,
  type OrderListRow,
  type OrdersTab,
} from './order-rows';
import { OrdersPage } from './orders-page';

export function OrdersScreen() {
  const { db, engine, locationId } = useTill();
  const navigation = usePosNavigation();
  const [page] = useState(() => new OrdersPage(db, engine, graphqlExecutor, locationId));
  const [question] = useState(() => new DiscardedQuestion({ verifyPassword, sessionFor }, graphqlExecutor, locationId));
  useFocusEffect(page.comeToFront);
  const state = useObserved(page.state);
  const { asked, found } = useObserved(question.stage);
  const [search, setSearch] = useState('');
  const [canceling, setCanceling] = useState<CancelTarget | null>(null);

  const { accounts, active } = useTillAccounts();
  const readers = discardedReaders(db, accounts, locationId);
  const showTab = (tab: OrdersTab) => {
    page.showTab(tab);
    if (tab === 'discarded') question.ask(readers.length === 1 ? readers[0]!.userId : null);
    else question.close();
  };
  const worker = active?.userId;
  const lookingOn = useRef(worker);
  useEffect(() => {
    if (lookingOn.current === worker) return;
    lookingOn.current = worker;
    question.close();
    page.closeDiscarded();
  }, [worker, page, question]);

  const { tab, counts, readAt } = state;
  const discarded = useMemo(() => {
    const tables = readTables(db, locationId);
    return found?.orders.map((order) => orderRow(order, tables)) ?? [];
  }, [db, locationId, found]);
  const rows = tab === 'discarded' ? discarded : state.rows;
  const shown = searchRows(rows, search);
  const { emptyTitle, note } = ORDER_TABS[tab];

  const may = useStored(
    (stored) => ({
      write: hasPermission(stored, locationId, 'order.write'),
      close: hasPermission(stored, locationId, 'order.close'),
    }),
    [locationId],
  );
  const canCancel = tab === 'open' && may.write;
  const canArchive = tab === 'canceled' && rows.length > 0 && may.close;
  const open: Record<OrdersTab, ((orderId: string) => void) | undefined> = {
    open: (orderId) => navigation.navigate('Service', { screen: 'Register', params: { orderId } }),
    closed: (orderId) => navigation.navigate('OrderSummary', { orderId }),
    canceled: (orderId) => navigation.navigate('OrderSummary', { orderId }),
    discarded: undefined,
  };
  const renderRow = (row: OrderListRow) => (
    <ListRow
      lead={row.lead}
      leadTone={row.leadTone}
      title={row.title}
      badges={row.badges}
      sub={rowDetails(row, readAt)}
      right={formatEuro(row.totalCents)}
      onPress={open[tab] && (() => open[tab]!(row.id))}
      onLongPress={canCancel ? () => setCanceling({ ...row, title: row.number }) : undefined}
    />
  );

  return (
    <>
      <ListScreen
        tabs={[
          ...LOCAL_TABS.map((id) => ({ id, label: ORDER_TABS[id].label, count: counts[id] })),
          ...(readers.length > 0
            ? [{ id: 'discarded', label: ORDER_TABS.discarded.label, count: found?.orders.length }]
            : []),
        ]}
        tab={tab}
        onTab={(id) => showTab(id as OrdersTab)}
        search={{ value: search, onChange: setSearch, placeholder: 'Cerca tavolo o numero' }}
        toolbar={canArchive && <ArchiveButton isArchiving={state.isArchiving} onPress={() => void page.archive()} />}
        notice={<Notices failure={state.failure} report={state.report} />}
        state={tab === 'discarded' && found === null ? 'loading' : 'ready'}
        data={shown}
        keyExtractor={({ id }) => id}
        renderRow={renderRow}
        extraData={`${tab} ${canCancel} ${Number(readAt)}`}
        refreshing={state.isRefreshing}
        onRefresh={() => void page.refresh()}
        summary={rowsSummary(shown, rows.length)}
        footNote={tab === 'discarded' ? discardedNote(found?.hasMore) : note}
        empty={{ icon: 'receipt', title: shown.length < rows.length ? NOTHING_FOUND : emptyTitle, text: note }}
      />
      <CancelOrderPrompt
        target={canceling}
        onConfirm={(target) => void page.cancel(target)}
        onDismiss={() => setCanceling(null)}
      />
      <DiscardedUnlockDialog
        readers={readers}
        asked={asked}
        onChoose={question.ask}
        onSubmit={(password) => void question.submit(password)}
        onDismiss={() => showTab('open')}
      />
    </>
  );
}

const discardedNote = (hasMore = false) =>
  hasMore
    ? 'Gli ultimi 100 scartati della sede: gli altri sono su Brimel.'
    : 'Gli scartati della sede, letti da Brimel.';

const ArchiveButton = ({ isArchiving, onPress }: { isArchiving: boolean; onPress: () => void }) => (
  <PosButton
    label={isArchiving ? 'Archivio…' : 'Archivia tutto'}
    leadingIcon="archive"
    variant="outlined"
    color="neutral"
    disabledReason={isArchiving ? 'archiviazione in corso' : undefined}
    onPress={onPress}
  />
);

function Notices({ failure, report }: { failure: string | null; report: string | null }) {
  if (failure === null && report === null) return null;
  return (
    <View style={styles.notices}>
      {failure !== null && (
        <PosText accessibilityRole="alert" tone="danger">
          {failure}
        </PosText>
      )}
      {report !== null && <PosText tone="muted">{report}</PosText>}
    </View>
  );
}

const styles = StyleSheet.create({ notices: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm } });
