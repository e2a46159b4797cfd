import type { FulfillmentState } from '../../api/operations/orders/channel-fulfillment';
import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { clockTime } from '../../domain/time/clock-time';
import { formatEuro } from '../../ui/kit/text/euro';
import type { Badge, ListRowProps } from '../../ui/pages/list/list-row';
import { orderNumberText } from '../order-texts';
import { channelOrderRowText } from './channel-order-text';
import { awaitingKitchenBadge, awaitsKitchen, kitchenTimeLabel } from './kitchen-time';
import type { AwayChannel, ChannelOrderRow } from './read-channel-orders';
import { FULFILLMENT_BADGE } from './status-filters';

const CHANNELS = {
  delivery: { lead: 'DO', tone: 'info' },
  takeaway: { lead: 'AS', tone: 'success' },
} as const;

/** Null for an order that the staff took. */
export const onlineOrderBadges = (row: Pick<ChannelOrderRow, 'origin' | 'paidCents' | 'totalCents'>) =>
  row.origin === 'online' ? { paid: (row.paidCents ?? 0) >= row.totalCents } : null;

function badgesOf(row: ChannelOrderRow, state: FulfillmentState | undefined, now: Date, isPhone: boolean): Badge[] {
  const badges: Badge[] = [];
  const online = onlineOrderBadges(row);
  if (online) {
    if (!isPhone) badges.push({ label: 'Online', tone: 'info' });
    badges.push(online.paid ? { label: 'Pagato', tone: 'success' } : { label: 'Da pagare', tone: 'warning' });
    // A phone has no room for more beside «Manda ora», which says the same.
    if (isPhone && awaitsKitchen(row, now)) return badges;
  }
  if (awaitsKitchen(row, now)) badges.push({ label: awaitingKitchenBadge(row, now), tone: 'primary' });
  else if (state) badges.push(FULFILLMENT_BADGE[state]);
  return badges;
}

type RowLook = Omit<ListRowProps, 'onLongPress' | 'onPress' | 'trailing'>;

/** What the list shows of an order. On a phone only «Pagato» or «Da pagare» tells that it came from outside. */
export function rowLook(
  row: ChannelOrderRow,
  channel: AwayChannel,
  state: FulfillmentState | undefined,
  now: Date,
  isPhone = false,
): RowLook {
  const { nameLabel, late, addressLabel, sortAt } = channelOrderRowText(row, now);
  const dishes = counted(row.dishCount, 'piatto', 'piatti');
  const toneInTime = () => {
    if (awaitsKitchen(row, now)) return 'warning';
    return state === 'done' ? 'neutral' : CHANNELS[channel].tone;
  };
  return {
    lead: (sortAt && clockTime(sortAt)) || CHANNELS[channel].lead,
    leadTone: late ? 'danger' : toneInTime(),
    title: nameLabel,
    badges: badgesOf(row, state, now, isPhone),
    sub: joined(' · ', kitchenTimeLabel(row, now), dishes, row.customerPhone),
    subTone: late ? 'danger' : 'muted',
    sub2: addressLabel,
    right: formatEuro(row.totalCents),
    right2: orderNumberText(row.displayNumber),
  };
}
