import { useFocusEffect } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { useIsPhone, useIsWide } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { ListRow } from '../../ui/pages/list/list-row';
import { ListScreen } from '../../ui/pages/list/list-screen';
import { useStored } from '../../ui/use-stored';
import { CancelOrderPrompt } from '../cancel/cancel-order-prompt';
import type { CancelTarget } from '../cancel/cancel-question';
import { listedNumber } from '../list/order-rows';
import { ChannelOrdersPage } from './channel-orders-page';
import { awaitsKitchen } from './kitchen-time';
import { emptyText, listView, type ListChoice } from './list-view';
import { OnlineOrdersToggle } from './online-orders-toggle';
import { ORDER_DAYS, type OrderDay } from './order-days';
import type { AwayChannel, ChannelOrderRow } from './read-channel-orders';
import { rowLook } from './row-look';
import { StatusChips } from './status-chips';

const LOOKS = {
  delivery: { icon: 'truck', newLabel: 'Nuovo domicilio', emptyText: 'Nessun domicilio aperto.' },
  takeaway: { icon: 'shopping-bag', newLabel: 'Nuovo asporto', emptyText: 'Nessun asporto aperto.' },
} as const;

const NO_PROGRESS = {
  title: 'Stato degli ordini non disponibile',
  text: 'Serve la rete per sapere a che punto sono gli ordini. «Tutti» e «Da mandare in cucina» funzionano anche senza.',
};

export const TakeawayScreen = () => <ChannelOrdersScreen channel="takeaway" />;
export const DeliveryScreen = () => <ChannelOrdersScreen channel="delivery" />;

/** The open orders that leave the house by one way. */
function ChannelOrdersScreen({ channel }: { channel: AwayChannel }) {
  const { db, engine, locationId } = useTill();
  const { icon, newLabel, emptyText: nothingToday } = LOOKS[channel];
  const navigation = usePosNavigation();
  const [page] = useState(() => new ChannelOrdersPage(db, engine, graphqlExecutor, locationId, channel));
  useFocusEffect(page.comeToFront);
  const state = useObserved(page.state);
  const [choice, setChoice] = useState<ListChoice>({ day: 'today', filter: 'all', search: '' });
  const choose = (changes: Partial<ListChoice>) => setChoice({ ...choice, ...changes });
  const [canceling, setCanceling] = useState<CancelTarget | null>(null);

  const isPhone = useIsPhone();
  // Between a phone and a wide window the search leaves no room for it.
  const toggleBelow = !useIsWide() && !isPhone;
  const { now, notice } = state;
  const rowsDependOn = useMemo(() => [state, isPhone], [state, isPhone]);
  const view = listView(state, choice);
  const canWrite = useStored((stored) => hasPermission(stored, locationId, 'order.write'), [locationId]);
  const openRegister = (orderId: string) => navigation.navigate('Service', { screen: 'Register', params: { orderId } });
  const openNew = () => {
    const orderId = page.openNew();
    if (orderId !== null) openRegister(orderId);
  };
  const onlineOrders = <OnlineOrdersToggle {...{ channel, canWrite }} onFailure={page.tell} />;
  const renderRow = (row: ChannelOrderRow) => (
    <ListRow
      {...rowLook(row, channel, view.states?.get(row.id), now, isPhone)}
      onPress={() => openRegister(row.id)}
      onLongPress={canWrite ? () => setCanceling({ ...row, title: listedNumber(row.displayNumber) }) : undefined}
      trailing={
        awaitsKitchen(row, now) && (
          <PosButton
            label="Manda ora"
            // Beside the word a phone has no room for the guest's name.
            icon={isPhone ? 'send' : undefined}
            variant="outlined"
            color="neutral"
            disabledReason={canWrite ? null : 'non puoi mandare ordini con questo profilo'}
            onPress={() => page.sendNow(row)}
          />
        )
      }
    />
  );

  return (
    <>
      <ListScreen
        tabs={ORDER_DAYS.map(({ id, label }) => ({ id, label, count: view.dayCounts[id] }))}
        tab={choice.day}
        onTab={(day) => choose({ day: day as OrderDay })}
        search={{
          value: choice.search,
          onChange: (search) => choose({ search }),
          placeholder: 'Cerca numero o cliente',
        }}
        toolbar={!toggleBelow && onlineOrders}
        action={{
          label: newLabel,
          onPress: openNew,
          disabledReason: canWrite ? null : 'non puoi aprire ordini con questo profilo',
        }}
        filtersBelow={
          <View style={styles.below}>
            <StatusChips
              channel={channel}
              value={choice.filter}
              counts={view.statusCounts}
              onChange={(filter) => choose({ filter })}
            />
            {toggleBelow && <View style={styles.toggle}>{onlineOrders}</View>}
          </View>
        }
        notice={
          notice !== null && (
            <PosText accessibilityRole="alert" tone="danger" style={styles.notice}>
              {notice}
            </PosText>
          )
        }
        state={view.state}
        error={NO_PROGRESS}
        onRetry={() => void page.readProgress()}
        data={view.shown}
        keyExtractor={({ id }) => id}
        renderRow={renderRow}
        extraData={rowsDependOn}
        refreshing={state.isRefreshing}
        onRefresh={() => void page.refresh()}
        summary={view.summary}
        empty={{ icon, ...emptyText(choice, nothingToday) }}
      />
      <CancelOrderPrompt
        target={canceling}
        onConfirm={(target) => void page.cancel(target)}
        onDismiss={() => setCanceling(null)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  below: { flexDirection: 'row', alignItems: 'center' },
  toggle: { paddingHorizontal: spacing.md },
  notice: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
});
